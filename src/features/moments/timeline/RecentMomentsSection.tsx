/*
 * Lists the moments it is given as links into the timeline, under a heading with a button that
 * calls `onViewAll`. The rows come from the props, whereas the summary titles, the loading state
 * and the load error come from the moment store. Opening a row navigates to the timeline with the
 * moment's id in the query.
 */
import '#base/unbuilt.ts';
import { useNavigate } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { formatShortDateTime } from '#texts/dates.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { List } from '#ui/common/List.tsx';
import { ListRow } from '#ui/common/ListRow.tsx';
import { AudioLinesIcon, MicIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useMomentStore } from '../momentStore.ts';
import { momentDisplayTitle } from '../momentTitle.ts';
import type { Moment } from '../records.ts';

interface RecentMomentsSectionProps {
  moments: Moment[];
  onViewAll: () => void;
}

/** What was recorded last, as a way into the timeline. */
export function RecentMomentsSection({ moments, onViewAll }: RecentMomentsSectionProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { timelineAiTitles, loading, listLoadError, loadMoments } = useMomentStore();

  // The order of the checks matters: moments that are already known stay visible during a reload
  // or after a failed one, because the loading and error states are looked at only when there are
  // no rows.
  function content() {
    if (moments.length > 0) {
      return (
        <List label={t('record.recent')}>
          {moments.map(({ id, title, summary, occurred_at, created_at }) => (
            <ListRow
              key={id}
              leading={<AudioLinesIcon size={17} />}
              title={momentDisplayTitle(id, title, timelineAiTitles, occurred_at)}
              description={summary}
              meta={formatShortDateTime(occurred_at ?? created_at)}
              onOpen={() => void navigate(`${appRoutes.timeline}?id=${id}`)}
            />
          ))}
        </List>
      );
    }
    if (loading) return <Skeleton variant="rows" />;
    if (listLoadError !== undefined)
      return <LoadFailedView cause={listLoadError} onRetry={loadMoments} />;
    // Reached only when nothing is loading and no error is set, so a failed load is never
    // presented as an empty history.
    return <EmptyState compact icon={MicIcon} title={t('record.noRecentMoments')} />;
  }

  return (
    <PageSection
      title={t('record.recent')}
      action={
        <Button variant="link" size="sm" onClick={onViewAll}>
          {t('common.viewAll')}
        </Button>
      }
    >
      {content()}
    </PageSection>
  );
}
