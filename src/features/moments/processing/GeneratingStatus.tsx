import type { SummaryProgressView } from '#models/summary/progressView.ts';
import { formatPercent } from '#i18n/formatPercent.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { ProgressBar } from '#ui/status/ProgressBar.tsx';

interface GeneratingStatusProps {
  progress?: SummaryProgressView;
  /** It is still being recorded somewhere, and nothing is written yet. */
  recording?: boolean;
}

/** How far the service has come with a moment. */
export function GeneratingStatus({ progress, recording = false }: GeneratingStatusProps) {
  const { t } = useTranslation();
  const label = recording
    ? t('record.dockRecording')
    : progress?.stage || t('moment.status.processing');
  const percent = progress?.determinate ? Math.round(progress.percent) : undefined;
  return (
    <div className="vl-card grid gap-3 p-4 text-sm">
      <output className="flex items-center gap-2">
        <Spinner size={16} />
        {label}
        {percent !== undefined && (
          <span className="ml-auto text-muted tabular-nums">{formatPercent(percent)}</span>
        )}
      </output>
      {progress?.waiting_for_recording_upload && (
        <p className="text-muted">{t('detail.waitingForRecordingUploadHint')}</p>
      )}
      {!recording && !progress?.waiting_for_recording_upload && (
        <ProgressBar label={label} percent={percent} />
      )}
    </div>
  );
}
