import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';

/** The width of the text in each row, in per cent. The widths differ, so that the rows look like text. */
const textWidths = [62, 48, 70, 55, 40, 66];

interface SkeletonProps {
  /** `rows` have an icon, a text and a detail at the end. `titles` have only a text. */
  variant?: 'block' | 'rows' | 'titles';
  rows?: number;
  /** The accessible name of the rows. */
  label?: string;
  className?: string;
}

/** A grey placeholder for content that is loading. */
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
