/*
 * Shows the loaded sessions that pass the filter as cards, under a title, the time they span and a
 * button that adds a session. Filtering happens on the client, so a venue may seem to have fewer
 * sessions until further pages are loaded with the button below the list. The sheet for managing
 * broadcasts is rendered once for the whole list, and the dialog query decides which session it
 * gets.
 */
import { EventTimes } from '#features/conference/EventTimes.tsx';
import { useConferenceSessionProcessing } from '#features/conference/useConferenceSessionProcessing.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { CalendarPlusIcon, PlusIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { MoreButton } from '#ui/status/MoreButton.tsx';
import type { LoadedList } from '#ui/status/useLoadedList.ts';
import { BroadcastManagerSheet } from '../../broadcasts/BroadcastManagerSheet.tsx';
import { type GuideTarget, guideMark } from '../../guideMark.ts';
import type { ManageDialogs } from '../useManageDialogQuery.ts';
import type { ManageProps } from './manageActions.ts';
import { type ScheduleFilter, sessionsIn } from './scheduleFilter.ts';
import { SessionCard } from './SessionCard.tsx';

export interface ManageScheduleProps {
  manage: ManageProps;
  dialogs: ManageDialogs;
  filter: ScheduleFilter;
  /** Undefined once all sessions have been loaded. */
  more?: Pick<LoadedList<never>, 'more' | 'loadMore'>;
  guideTarget?: GuideTarget;
}

/** Lists the sessions of a conference: all of them, those of one venue, or those without a venue. */
export function ManageSchedule({
  manage,
  dialogs,
  filter,
  more,
  guideTarget,
}: ManageScheduleProps) {
  const { t } = useTranslation();
  const { conference, venues, sessions, pending, onAddSession, onDeleteBroadcast } = manage;
  const { conference_id: conferenceId } = conference;
  // Covers all loaded sessions, not just the filtered ones, so switching the venue doesn't change
  // its input.
  const processing = useConferenceSessionProcessing(sessions, { conferenceId });
  const shown = sessionsIn(sessions, filter);
  // Relies on the order of the list: the times run from the start of the first session to the end
  // of the last, or to its start if it has no end. With one session, both are the same; with none,
  // the times are left out.
  const [first, last] = [shown[0], shown.at(-1)];
  // Found only if the filter is the id of a venue. Otherwise the title is chosen by the filter,
  // and a new session starts without a venue.
  const venue = venues.find(({ venue_id }) => venue_id === filter);
  const title =
    venue?.name ??
    t(filter === 'all' ? 'conference.manage.allSchedule' : 'conference.manage.unassignedSessions');

  // The target comes from the query as text, so ids are compared as text. A session that is
  // filtered out or not loaded isn't found; the sheet then gets no session, and a deletion
  // resolves to false without a request.
  const managedId = dialogs.targetOf('broadcasts');
  const managed = shown.find(({ session_id }) => String(session_id) === managedId);
  return (
    <PageSection
      title={title}
      meta={venue?.location}
      action={
        <Button
          size="sm"
          disabled={pending !== ''}
          onClick={() => onAddSession(venue?.venue_id)}
          {...guideMark('session-add', guideTarget)}
        >
          <PlusIcon size={14} />
          {t('conference.manage.addSession')}
        </Button>
      }
    >
      {first && last && (
        <EventTimes
          times={[first.starts_at, last.ends_at || last.starts_at]}
          timeZone={conference.time_zone}
        />
      )}
      {shown.length > 0 ? (
        <ul>
          {shown.map((session, index) => (
            <SessionCard
              key={session.session_id}
              manage={manage}
              dialogs={dialogs}
              session={session}
              processing={processing.has(session.session_id)}
              guideTarget={index === 0 ? guideTarget : undefined}
            />
          ))}
        </ul>
      ) : (
        <EmptyState
          icon={CalendarPlusIcon}
          title={t(
            filter === 'all' ? 'conference.manage.noSessions' : 'conference.manage.noVenueSessions',
          )}
          hint={t(
            filter === 'all'
              ? 'conference.manage.noSessionsHint'
              : 'conference.manage.venueSchedulePending',
          )}
        />
      )}
      {more && <MoreButton list={more} label={t('common.loadMore')} disabled={pending !== ''} />}
      <BroadcastManagerSheet
        conference={conference}
        session={managed}
        onClose={dialogs.close}
        onDelete={async (id) => (managed ? onDeleteBroadcast(managed, id) : false)}
      />
    </PageSection>
  );
}
