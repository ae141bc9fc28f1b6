/*
 * Renders one recording of the upload queue as a list item, purely from its props. `failed` picks
 * between two layouts: retry and delete buttons, or a status text with an optional progress bar.
 * The download button and the cause can appear in both.
 */
import { clamp } from '#base/clamp.ts';
import { formatPercent } from '#i18n/formatPercent.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { ProgressBar } from '#ui/status/ProgressBar.tsx';
import { DownloadCopyButton } from './DownloadCopyButton.tsx';

export interface RecordingUploadQueueRowProps {
  filename: string;
  failed: boolean;
  /** Reason for the failure or the delay, as a message for the user. */
  cause?: string;
  /** From 0 to 1. Undefined if unknown. */
  progress?: number;
  /**
   * Shows the spinner, and without a known progress also selects the status text and keeps a
   * progress bar visible.
   */
  uploading: boolean;
  /** Whether the service is processing the recording. */
  processing: boolean;
  /**
   * Disables the status button, so it has no effect without `onCheckStatus`.
   */
  checking: boolean;
  /**
   * If given, the status moves to a second line beside a button that calls this. Ignored while
   * `failed` is set.
   */
  onCheckStatus?: () => void;
  retryLabel?: string;
  /**
   * If false, the download button stays visible but disabled.
   */
  downloadAvailable?: boolean;
  onDownload: () => Promise<void>;
  onRetry: () => void;
  onDelete: () => void;
}

export function RecordingUploadQueueRow({
  filename,
  failed,
  cause,
  progress,
  uploading,
  processing,
  checking,
  onCheckStatus,
  retryLabel,
  downloadAvailable = true,
  onDownload,
  onRetry,
  onDelete,
}: RecordingUploadQueueRowProps) {
  const { t } = useTranslation();
  // Unknown progress stays undefined instead of becoming 0%. Values out of range are clamped, so
  // 1.2 gives 100.
  const percent = progress === undefined ? undefined : Math.round(clamp(progress, 0, 1) * 100);

  // The order matters: processing hides any percentage, and 100 percent already reads as
  // processing. Because of the rounding, a progress of 0.996 gets there too.
  function status(): string {
    if (processing || percent === 100) return t('timeline.queue.processing');
    if (percent !== undefined) return formatPercent(percent);
    return t(uploading ? 'recordingRecovery.uploading' : 'timeline.queue.waiting');
  }

  // Built once because it has two possible places below, of which at most one is rendered.
  const state = (
    <span className="flex items-center gap-1.5 text-xs text-muted tabular-nums">
      {uploading && <Spinner size={12} />}
      {status()}
    </span>
  );
  return (
    <li className="grid grid-cols-1 gap-1.5 py-2">
      <div className="flex min-h-8 flex-wrap items-center justify-end gap-1">
        <span
          data-tooltip={filename}
          className={cn(
            'mr-1 min-w-0 flex-1 basis-[6rem] truncate font-medium',
            failed && 'text-danger',
          )}
        >
          {filename}
        </span>
        {failed && (
          <Button variant="secondary" size="sm" onClick={onRetry}>
            {retryLabel ?? t('common.retry')}
          </Button>
        )}
        {!failed && !onCheckStatus && state}
        <DownloadCopyButton disabled={!downloadAvailable} onDownload={onDownload} />
        {failed && <DeleteIconButton onClick={onDelete} />}
      </div>
      {cause && <p className="text-xs text-muted">{cause}</p>}
      {!failed && onCheckStatus && (
        <div className="flex flex-wrap items-center justify-between gap-2">
          {state}
          <Button variant="secondary" size="sm" disabled={checking} onClick={onCheckStatus}>
            {t('recordingRecovery.checkStatus')}
          </Button>
        </div>
      )}
      {!failed && !processing && (percent !== undefined || uploading) && (
        <ProgressBar label={filename} percent={percent} />
      )}
    </li>
  );
}
