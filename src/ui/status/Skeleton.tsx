import { cn } from '#ui/base/cn.ts';
import { useTranslation } from '#texts/texts.ts';

/** In per cent of a row, so that the rows look like text. */
const textWidths = [62, 48, 70, 55, 40, 66];

interface SkeletonProps {
  variant?: 'block' | 'rows';
  rows?: number;
  /** Names the rows for a screen reader. */
  label?: string;
  className?: string;
}

/** Holds the place of content that is loading. */
export function Skeleton({ variant = 'block', rows = 4, label, className }: SkeletonProps) {
  const { t } = useTranslation();
  if (variant === 'block') {
    return <div className={cn('vl-skeleton', className)} aria-hidden />;
  }
  return (
    <output
      aria-busy
      aria-label={label ?? t('common.loading')}
      className={cn('vl-skeleton-rows', className)}
    >
      {Array.from({ length: rows }, (_, row) => (
        <span key={row} className="vl-skeleton-rows__row" aria-hidden>
          <span className="vl-skeleton vl-skeleton-rows__icon" />
          <span
            className="vl-skeleton vl-skeleton-rows__text"
            style={{ width: `${textWidths[row % textWidths.length]}%` }}
          />
          <span className="vl-skeleton vl-skeleton-rows__meta" />
        </span>
      ))}
    </output>
  );
}
