import type { SummaryProgressView } from '#features/summary/model/progressView.ts';
import { useTranslation } from '#texts/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { cn } from '#ui/base/cn.ts';

/** How far the service has come with a moment. */
export function GeneratingStatus({ progress }: { progress?: SummaryProgressView }) {
  const { t } = useTranslation();
  const label = progress?.stage || t('moment.status.processing');
  const percent = progress?.determinate ? Math.round(progress.percent) : undefined;
  return (
    <div className="vl-card grid gap-3 p-4 text-sm">
      <output className="flex items-center gap-2">
        <Spinner size={16} />
        {label}
        {percent !== undefined && (
          <span className="ml-auto text-muted tabular-nums">{percent}%</span>
        )}
      </output>
      {!progress?.waiting_for_recording_upload && (
        <div
          // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- a meter of the browser can't be styled alike everywhere
          role="progressbar"
          aria-label={label}
          aria-valuemin={0}
          aria-valuemax={100}
          aria-valuenow={percent}
          className="vl-progress h-1 overflow-hidden rounded-full bg-surface"
        >
          <div
            className={cn(
              'vl-progress__fill h-full rounded-full bg-accent transition-[width]',
              percent === undefined && 'w-1/3 motion-safe:animate-pulse',
            )}
            style={percent === undefined ? undefined : { width: `${Math.max(4, percent)}%` }}
          />
        </div>
      )}
    </div>
  );
}
