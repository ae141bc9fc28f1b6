import { MoreRows } from '#ui/list/MoreRows.tsx';
import type { TimelineWorkspace } from './useTimelineWorkspace.ts';

/** Loads further moments when the last one comes near the view. */
export function TimelinePaging({ workspace }: { workspace: TimelineWorkspace }) {
  const { hasMoreMoments, listing, listingMore, loadMoreMoments, selection } = workspace;
  return (
    <MoreRows
      {...listingMore}
      hasMore={hasMoreMoments}
      waiting={selection.busy || listing.loading}
      onMore={loadMoreMoments}
    />
  );
}
