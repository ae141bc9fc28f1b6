import { shortTraceId } from '#base/traceId.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { useBriefFlag } from './useBriefFlag.ts';

/** The short form of the service's trace id. A click copies the whole id. */
export function TraceIdChip({ traceId, className }: { traceId?: string; className?: string }) {
  const { t } = useTranslation();
  const [copied, showCopied] = useBriefFlag(1500);
  if (!traceId) return null;
  return (
    <button
      type="button"
      data-tooltip={traceId}
      className={cn(
        'vl-trace-chip rounded-sm bg-surface px-2 py-1 text-xs text-muted transition-colors hover:text-ink',
        className,
      )}
      // If the browser has no clipboard, the user can still read the whole id in the tooltip.
      onClick={() => navigator.clipboard?.writeText(traceId).then(showCopied, () => {})}
    >
      {copied ? t('errors.traceCopied') : t('errors.traceId', { id: shortTraceId(traceId) })}
    </button>
  );
}
