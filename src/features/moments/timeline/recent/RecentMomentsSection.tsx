import { useNavigate } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { formatShortDateTime } from '#texts/dates.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { MicIcon } from '#ui/icons/icons.ts';
import { handleListKeyNav } from '#ui/list/handleListKeyNav.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useSurroundings } from '#ui/page/surroundings.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useMomentStore } from '../../momentStore.ts';
import { isPlaceholderTitle } from '#records/moments/momentTitle.ts';
import { isSettled, type Moment } from '#records/moments/moment.ts';
import { RecentMomentCard } from './RecentMomentCard.tsx';
import { RecentMomentRow } from './RecentMomentRow.tsx';
import { timelineTitle } from '../row/timelineTitle.ts';

interface RecentMomentsSectionProps {
  moments: Moment[];
  title?: string;
  onViewAll: () => void;
}

const Placeholder = () => (
  <div className="grid gap-2" aria-hidden>
    {[0, 1, 2].map((bar) => (
      <Skeleton key={bar} className="h-20 rounded-lg" />
    ))}
  </div>
);

/** What was recorded last, as a way into the timeline. */
export function RecentMomentsSection({ moments, title, onViewAll }: RecentMomentsSectionProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { inWorkspace, openMomentBeside } = useSurroundings();
  const titles = useMomentStore((store) => store.timelineAiTitles);
  const { loading, error } = useMomentStore((store) => store.listing);
  const loadMoments = useMomentStore((store) => store.loadMoments);
  const heading = title ?? t('record.recent');

  function rowTitle(moment: Moment): string {
    const isUnnamed = isPlaceholderTitle(moment.title) && !titles[moment.id]?.trim();
    return moment.type === 'conversation' && !isSettled(moment) && isUnnamed
      ? t('recordingResume.untitled')
      : timelineTitle(moment, titles);
  }
  function shown(moment: Moment) {
    const time = moment.occurred_at ?? moment.created_at;
    return {
      moment,
      date: <time dateTime={time}>{formatShortDateTime(time)}</time>,
      onOpen: () => void navigate(`${appRoutes.timeline}?id=${moment.id}`),
    };
  }

  function content() {
    if (moments.length === 0 && loading)
      return inWorkspace ? <Skeleton variant="rows" rows={4} /> : <Placeholder />;
    if (moments.length === 0 && error !== undefined)
      return <LoadFailedView cause={error} onRetry={loadMoments} />;
    if (moments.length === 0) {
      const nothing = t('record.noRecentMoments');
      if (inWorkspace) return <p className="text-sm text-muted">{nothing}</p>;
      return <EmptyState compact icon={MicIcon} title={nothing} />;
    }
    if (!inWorkspace) {
      return (
        <ol aria-label={t('record.recent')} className="grid gap-2">
          {moments.map((moment) => (
            <RecentMomentCard
              key={moment.id}
              {...shown(moment)}
              title={timelineTitle(moment, titles)}
            />
          ))}
        </ol>
      );
    }
    return (
      // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- the keys come from its rows
      <ol
        className="vl-u2-list"
        aria-label={heading}
        onKeyDown={(event) => handleListKeyNav(event)}
      >
        {moments.map((moment) => {
          const name = rowTitle(moment);
          return (
            <RecentMomentRow
              key={moment.id}
              {...shown(moment)}
              title={name}
              onReview={openMomentBeside && (() => openMomentBeside(moment.id, name))}
            />
          );
        })}
      </ol>
    );
  }

  return (
    <PageSection
      title={heading}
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
