/*
 * Renders the card for a moment in processing: either an offer to finish an interrupted recording,
 * or a label with optional spinner, percentage and bar. The recorder store decides between the two
 * cards, unless `progress` is already determinate. The button of the first card writes to that
 * same store, which brings back the second card without a callback to the parent.
 */
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { formatPercent } from '#i18n/formatPercent.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { SummaryProgressView } from '#models/summary/progressView.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { ProgressBar } from '#ui/status/ProgressBar.tsx';
import { type MomentActivity, recordingLabels } from '../activity/momentActivity.ts';
import { useRecordedHere } from '../display/useRecordedHere.ts';

interface GeneratingStatusProps {
  momentId: number;
  activity: MomentActivity;
  progress?: SummaryProgressView;
}

/** Opens the dialog about an interrupted recording again, after the user has closed it. */
function InterruptedStatus() {
  const { t } = useTranslation();
  const isRecording = useRecorderStore(isRecordingUnderWay);
  return (
    <div className="vl-card flex flex-wrap items-center justify-between gap-3 p-4 text-sm">
      {t('recordingResume.title')}
      <Button
        variant="secondary"
        disabled={isRecording}
        onClick={() => writeRecorder({ dismissedId: undefined })}
      >
        {t('recordingResume.finish')}
      </Button>
    </div>
  );
}

/** Shows how far the processing of a moment has come. */
export function GeneratingStatus({ momentId, activity, progress }: GeneratingStatusProps) {
  // The hooks of this component come before the early return, because React needs them in the same
  // order on each render.
  const { t } = useTranslation();
  // Both conditions matter: the interrupted recording may belong to another moment, and while
  // `dismissedId` is undefined the ordinary card stays.
  const isInterruptionDismissed = useRecorderStore(
    ({ interruptedMomentId, dismissedId }) =>
      interruptedMomentId === momentId && dismissedId !== undefined,
  );
  // A device uploads the rest of its own recordings by itself.
  const isRecordedHere = useRecordedHere(momentId);
  // Don't wait for the service here, because it notices an interruption only after a minute.
  if (isInterruptionDismissed && !progress?.determinate) return <InterruptedStatus />;
  // An activity with a label of its own takes precedence over the stage in `progress`, and also
  // hides the progress bar.
  const recordingLabel = recordingLabels[activity];
  // An empty stage, too, falls back to the general text, which `??` would not do.
  const label = recordingLabel
    ? t(recordingLabel)
    : progress?.stage || t('moment.status.processing');
  // Undefined means that the progress can't be measured: no number is shown, and the bar gets no
  // value. A percent of 41.6 becomes 42, and 0 is still shown because the check below compares
  // with undefined.
  const percent = progress?.determinate ? Math.round(progress.percent) : undefined;
  return (
    <div className="vl-card grid gap-3 p-4 text-sm">
      <output className="flex items-center gap-2">
        {activity !== 'pausedElsewhere' && <Spinner size={16} />}
        {label}
        {percent !== undefined && (
          <span className="ml-auto text-muted tabular-nums">{formatPercent(percent)}</span>
        )}
      </output>
      {progress?.waiting_for_recording_upload && !isRecordedHere && (
        <p className="text-muted">{t('detail.waitingForRecordingUploadHint')}</p>
      )}
      {!recordingLabel && !progress?.waiting_for_recording_upload && (
        <ProgressBar label={label} percent={percent} />
      )}
    </div>
  );
}
