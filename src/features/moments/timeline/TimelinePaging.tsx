import { useEffect, useRef } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { scrollParentOf } from '#ui/list/scrollParentOf.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import type { TimelineWorkspace } from './useTimelineWorkspace.ts';

/** Stands behind the last moment, and loads further ones when it comes near the view. */
export function TimelinePaging({ workspace }: { workspace: TimelineWorkspace }) {
  const { t } = useTranslation();
  const { hasMoreMoments, listing, listingMore, loadMoreMoments } = workspace;
  const { busy } = workspace.selection;
  const end = useRef<HTMLDivElement>(null);
  const hasFailed = !listingMore.loading && listingMore.error !== undefined;
  const isReady = hasMoreMoments && !busy && !listing.loading && !listingMore.loading && !hasFailed;

  useEffect(() => {
    if (!isReady || !('IntersectionObserver' in window)) return undefined;
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (entry!.isIntersecting) void loadMoreMoments();
      },
      { root: scrollParentOf(end.current!), rootMargin: '240px 0px' },
    );
    observer.observe(end.current!);
    return () => observer.disconnect();
  }, [isReady, loadMoreMoments]);

  return (
    <div ref={end} aria-live="polite" className="grid min-h-6 place-items-center py-2 text-muted">
      {listingMore.loading && (
        <>
          <Spinner size={18} />
          <span className="sr-only">{t('common.loading')}</span>
        </>
      )}
      {hasFailed && (
        <LoadFailedView
          variant="inline"
          cause={listingMore.error}
          onRetry={() => (busy ? undefined : loadMoreMoments())}
        />
      )}
    </div>
  );
}
