/*
 * Draws the placeholder for a moment's page while it loads, using the page's own frame, header and
 * `vl-detail` classes. The `output` element carries the loading label, while the toolbar shapes
 * are hidden from screen readers.
 */
import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import '../detail/detail.css';

/**
 * Without a `variant` it counts as embedded; for `page` the `data-embedded` attribute is left out
 * altogether.
 */
export function MomentDetailSkeleton({ variant = 'embedded' }: { variant?: 'embedded' | 'page' }) {
  const { t } = useTranslation();
  return (
    <output
      className="vl-detail"
      data-embedded={variant === 'embedded' ? '' : undefined}
      aria-label={t('common.loading')}
    >
      <PageFrame width="wide">
        <PageHeader titleSlot={<Skeleton className="h-6 w-56 max-w-full" />} />
        <div aria-hidden />
        <div className="vl-detail__toolbar" aria-hidden>
          <Skeleton className="h-9 w-40" />
          <Skeleton className="h-9 flex-1" />
        </div>
        <div className="vl-detail__reading">
          <SummarySkeleton />
        </div>
      </PageFrame>
    </output>
  );
}
