/*
 * Draws up to two progress blocks from the stages of the recorder, one for resuming and one for
 * finishing a recording. Both stages are optional, and without them nothing appears. Resuming
 * never shows a percentage, and finishing shows one only during the upload.
 */
import type { RecorderState } from '#features/recorderState/state.ts';
import { formatPercent } from '#i18n/formatPercent.ts';
import { useTranslation } from '#i18n/texts.ts';
import { ProgressBar } from '#ui/status/ProgressBar.tsx';
import { useLasting } from '#ui/status/useLasting.ts';

interface StageProps {
  label: string;
  hint: string;
  /**
   * Undefined if the progress isn't known; the number is then left out. Zero counts as known and
   * is shown.
   */
  percent?: number;
}

const Stage = ({ label, hint, percent }: StageProps) => (
  <output className="grid gap-1.5 text-sm">
    <span className="flex justify-between gap-3 font-medium">
      {label}
      {percent !== undefined && <span className="tabular-nums">{formatPercent(percent)}</span>}
    </span>
    <ProgressBar label={label} percent={percent} />
    <span className="text-xs text-muted">{hint}</span>
  </output>
);

/** After this time, the hint says that the step takes longer than usual. */
const slowHintDelayMs = 15_000;

type BroadcastProgressProps = Partial<
  Pick<RecorderState, 'resumeStage' | 'finishStage' | 'finishProgress'>
>;

/** Shows the progress of a recording that is being resumed or saved. */
export function BroadcastProgress({
  resumeStage,
  finishStage,
  finishProgress,
}: BroadcastProgressProps) {
  const { t } = useTranslation();
  // Only the finalizing stage is timed, so a long upload keeps the ordinary hint.
  const isSlow = useLasting(finishStage === 'finalizing', slowHintDelayMs);
  // The progress is a fraction: 0.426 is shown as 43 percent. A value that is still set in another
  // stage is ignored, so that finalizing doesn't show the percentage of the upload.
  const isKnown = finishStage === 'uploading' && finishProgress !== undefined;
  return (
    <>
      {resumeStage && (
        <Stage
          label={t(`conference.resumeStage.${resumeStage}`)}
          hint={t('conference.resumeStage.hint')}
        />
      )}
      {finishStage && (
        <Stage
          label={t(`conference.uploadStage.${finishStage}`)}
          percent={isKnown ? Math.round(finishProgress * 100) : undefined}
          hint={t(isSlow ? 'conference.uploadStage.finalizingSlow' : 'conference.uploadStage.hint')}
        />
      )}
    </>
  );
}
