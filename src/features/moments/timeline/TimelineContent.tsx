/*
 * Decides what the timeline shows for the current workspace: a load failure, an invitation to
 * record, or the list with its paging. The first two replace everything else. In the normal case
 * the placeholder, the message about missing results, the list and the paging are siblings, and
 * the workspace's flags switch the first two. The paging loads further pages through the same
 * workspace that supplies the list.
 */
import { useEffect } from 'react';
import { Link } from 'react-router';
import { formatShortDate } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { replaceQueryParam } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { CalendarX2Icon, MicIcon, SearchIcon } from '#ui/icons/icons.ts';
import { MoreRows } from '#ui/list/MoreRows.tsx';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { TimelineList } from './TimelineList.tsx';
import type { TimelineWorkspace } from './useTimelineWorkspace.ts';

/** Loads more moments when the user scrolls towards the end of the list, or selects a day that hasn't loaded yet. */
function TimelinePaging({ workspace }: { workspace: TimelineWorkspace }) {
  const { hasMoreMoments, listing, listingMore, loadMoreMoments, selection } = workspace;
  // No further page is requested while the first page loads or while the selection is busy.
  const waiting = selection.busy || listing.loading;
  // An error also ends the idle state. Otherwise the effect below would request a failing page
  // over and over.
  const isIdle = !waiting && !listingMore.loading && listingMore.error === undefined;
  const isWanted = workspace.isDayAwaited && isIdle;
  // Runs once each time `isWanted` becomes true. A request sets `listingMore.loading`, which makes
  // it false; if the day is still awaited when the page has arrived, it becomes true again and the
  // next page is loaded. So a distant day is reached page by page.
  useEffect(() => {
    if (isWanted) void loadMoreMoments();
  }, [isWanted, loadMoreMoments]);
  return (
    <MoreRows
      {...listingMore}
      hasMore={hasMoreMoments}
      waiting={waiting}
      onMore={loadMoreMoments}
    />
  );
}

interface ContentProps {
  workspace: TimelineWorkspace;
}

function NothingFound({ workspace }: ContentProps) {
  const { t } = useTranslation();
  const { searchEverything } = useFrameContext();
  const { filter } = workspace;
  // A query of only spaces counts as no query.
  const query = filter.query.trim();
  // The selected day takes precedence over the query. With both set, the title speaks of the
  // search and the hint names date and query, but the button calls only `clearDay`, so the user
  // widens the search by one step at a time.
  if (filter.selectedDay) {
    const date = formatShortDate(filter.selectedDay);
    return (
      <EmptyState
        compact
        icon={CalendarX2Icon}
        title={t(query ? 'timeline.noSearchResults' : 'timeline.noDayResults')}
        hint={
          query
            ? t('timeline.noDaySearchResultsHint', { date, query })
            : t('timeline.noDayResultsHint', { date })
        }
        action={
          <Button variant="secondary" size="sm" onClick={filter.clearDay}>
            {t('timeline.showAll')}
          </Button>
        }
      />
    );
  }
  // Without a selected day, only the query can explain the empty list, so these texts assume a
  // search. The wider search is offered only if the frame context provides `searchEverything`.
  return (
    <EmptyState
      compact
      icon={SearchIcon}
      title={t('timeline.noSearchResults')}
      hint={t('timeline.noSearchResultsHint', { query })}
      action={
        <div className="flex flex-wrap justify-center gap-2">
          {searchEverything && (
            <Button
              size="sm"
              onClick={() => {
                // Keep the query in the URL, so that the search is still there when the user comes back.
                replaceQueryParam('q', query);
                searchEverything(query);
              }}
            >
              {t('timeline.searchEverything')}
            </Button>
          )}
          <Button variant="secondary" size="sm" onClick={filter.clearQuery}>
            {t('timeline.clearSearch')}
          </Button>
        </div>
      }
    />
  );
}

/** Renders the list of moments, or the reason why it is empty. */
export function TimelineContent({ workspace }: ContentProps) {
  const { t } = useTranslation();
  const { filter, layout } = workspace;
  // Checked before `isFirstUse`, so that a failure takes priority over the invitation to record.
  if (workspace.listFailed) {
    const { error } = workspace.listing;
    return (
      <LoadFailedView
        message={errorMessage(error, t('common.loadFailed'))}
        cause={error}
        onRetry={workspace.loadMoments}
      />
    );
  }
  if (workspace.isFirstUse) {
    return (
      <EmptyState
        icon={MicIcon}
        title={t('timeline.empty')}
        hint={t('timeline.emptyHint')}
        action={
          <Button asChild>
            <Link to={appRoutes.record}>{t('timeline.goRecord')}</Link>
          </Button>
        }
      />
    );
  }
  // `TimelinePaging` has to stay mounted even when the filter finds nothing, because its effect is
  // what loads the pages up to an awaited day.
  return (
    <>
      {!workspace.hasList && <Skeleton variant="titles" rows={8} className="px-2.5" />}
      {workspace.hasNoFilteredResults && <NothingFound workspace={workspace} />}
      <TimelineList
        sections={filter.sections}
        selectedId={workspace.selectedId}
        desktop={layout.wide}
        aiTitles={workspace.timelineAiTitles}
        selection={workspace.selection}
        onOpen={workspace.openMoment}
        onDelete={workspace.removeMoment}
      />
      <TimelinePaging workspace={workspace} />
    </>
  );
}
