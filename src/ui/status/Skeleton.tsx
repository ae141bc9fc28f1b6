import { cn } from '#ui/base/cn.ts';
import { useTranslation } from '#i18n/texts.ts';

/** In per cent of a row, so that the rows look like text. */
const textWidths = [62, 48, 70, 55, 40, 66];

interface SkeletonProps {
  /** Rows have an icon and an end, titles nothing but their text. */
  variant?: 'block' | 'rows' | 'titles';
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
      data-variant={variant}
      className={cn('vl-skeleton-rows', className)}
    >
      {Array.from({ length: rows }, (_, row) => (
        <span key={row} className="vl-skeleton-rows__row" aria-hidden>
          {variant === 'rows' && <span className="vl-skeleton vl-skeleton-rows__icon" />}
          <span
            className="vl-skeleton vl-skeleton-rows__text"
            style={{ width: `${textWidths[row % textWidths.length]}%` }}
          />
          {variant === 'rows' && <span className="vl-skeleton vl-skeleton-rows__meta" />}
        </span>
      ))}
    </output>
  );
}
