/*
 * Shows the latest moments under a heading with a link to all of them, in one of two layouts.
 * Inside the workspace they are compact rows with keyboard navigation and an optional review
 * button, and elsewhere they are cards. The moments come from the caller, but the loading state,
 * the error and the AI titles come from the moment store. `content` picks the one view that fits
 * this state, and `shown` prepares the props that both layouts share.
 */
import { formatShortDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isSettled, type Moment } from '#models/moments/moment.ts';
import { isPlaceholderTitle } from '#models/moments/momentTitle.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { MicIcon, PanelRightOpenIcon } from '#ui/icons/icons.ts';
import { handleListKeyNav } from '#ui/list/handleListKeyNav.ts';
import { RowHit } from '#ui/list/RowHit.tsx';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { MomentTypeIcon } from '../../display/MomentTypeIcon.tsx';
import { useMomentDisplay } from '../../display/useMomentDisplay.ts';
import { useMomentStore } from '../../momentStore.ts';
import { timelineTitle } from '../row/timelineTitle.ts';
import { RecentMomentCard, type RecentMomentProps } from './RecentMomentCard.tsx';

interface RecentMomentRowProps extends RecentMomentProps {
  /** Opens the moment in the review pane. */
  onReview?: () => void;
}

/** Renders a recent moment as a row, for the workspace. */
function RecentMomentRow({ moment, title, date, to, onReview }: RecentMomentRowProps) {
  const { t } = useTranslation();
  const { status, live, preview } = useMomentDisplay(moment);
  // `live` takes precedence over the status, so a live moment with the status `uploaded` shows its
  // type icon and not the spinner.
  const isOnItsWay = !live && ['processing', 'pending', 'uploaded'].includes(status);
  return (
    <li className="vl-u2-row flex items-center" data-type={moment.type} data-status={status}>
      <RowHit data-tooltip={title} className="vl-u2-row__hit" to={to}>
        <span className="vl-u2-row__leading">
          {isOnItsWay ? <Spinner size={14} /> : <MomentTypeIcon moment={moment} live={live} />}
        </span>
        <span className="vl-u2-row__text">
          <span className="vl-u2-row__title">{title}</span>
          {preview && <span className="vl-u2-row__description">{preview}</span>}
        </span>
        <span className="vl-u2-row__meta">{date}</span>
      </RowHit>
      {onReview && (
        <IconButton
          className="vl-reach size-8 text-muted hover:text-ink"
          aria-label={t('ui2.shellPages.openInReview', { title })}
          tooltip={t('ui2.shellPages.openInReviewShort')}
          onClick={onReview}
        >
          <PanelRightOpenIcon size={16} />
        </IconButton>
      )}
    </li>
  );
}

interface RecentMomentsSectionProps {
  moments: Moment[];
  title?: string;
  onViewAll: () => void;
}

/**
 * Stands in for three cards during the first load. It is hidden from assistive technology because
 * the bars carry no information.
 */
const Placeholder = () => (
  <div className="grid gap-2" aria-hidden>
    {[0, 1, 2].map((bar) => (
      <Skeleton key={bar} className="h-20 rounded-lg" />
    ))}
  </div>
);

/** Renders the latest moments, with a link to the timeline. */
export function RecentMomentsSection({ moments, title, onViewAll }: RecentMomentsSectionProps) {
  const { t } = useTranslation();
  // `openMomentBeside` may be undefined. In that case the rows get no `onReview` and leave out
  // their review button.
  const { inWorkspace, openMomentBeside } = useFrameContext();
  const titles = useMomentStore((store) => store.timelineAiTitles);
  const { loading, error } = useMomentStore((store) => store.listing);
  const loadMoments = useMomentStore((store) => store.loadMoments);
  // Only a missing title falls back to the default text. An empty string would be kept.
  const heading = title ?? t('record.recent');

  // Names a workspace row. A conversation that isn't settled and has no real title yet gets the
  // untitled text, and everything else uses `timelineTitle`. The cards call `timelineTitle`
  // directly, so they don't have this special case.
  function rowTitle(moment: Moment): string {
    // An AI title of blanks counts as missing. With a placeholder title and `'  '` as the AI
    // title, `trim()` gives an empty string and the moment is unnamed.
    const isUnnamed = isPlaceholderTitle(moment.title) && !titles[moment.id]?.trim();
    return moment.type === 'conversation' && !isSettled(moment) && isUnnamed
      ? t('recordingResume.untitled')
      : timelineTitle(moment, titles);
  }
  // Builds the props that don't depend on the layout. The title is left out because rows and cards
  // choose it differently.
  function shown(moment: Moment) {
    // This is the same fallback as in `timelineTitle`, so the date shown and the date passed on
    // for the title agree.
    const time = moment.occurred_at ?? moment.created_at;
    return {
      moment,
      date: <time dateTime={time}>{formatShortDateTime(time)}</time>,
      to: `${appRoutes.timeline}?id=${moment.id}`,
    };
  }

  // The order of the checks matters. Loading and error views appear only while there are no
  // moments, so a reload or a failed refresh never replaces a list that is already visible.
  // Loading comes before the error, so a retry shows the skeleton even if the old error is still
  // set.
  function content() {
    if (moments.length === 0 && loading)
      return inWorkspace ? <Skeleton variant="rows" rows={4} /> : <Placeholder />;
    if (moments.length === 0 && error !== undefined)
      return <LoadFailedView cause={error} onRetry={loadMoments} />;
    // Neither loading nor failed, so the list is really empty.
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
          // The name is computed once, so that the review pane receives the same title as the row
          // shows.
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
