/*
 * Renders the programme as a navigation list: the loaded sessions are grouped by day, and each one
 * becomes a link to its own page. The schedule model passed in supplies the sessions, the loading
 * state, the error and the callbacks, so nothing is fetched or stored here. The day list is drawn
 * regardless of the status parts below it, so sessions that have arrived stay visible while more
 * are loading or after a failure.
 */
import { memo } from 'react';
import { Link } from 'react-router';
import { formatDayHeading } from '#i18n/dates.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import {
  CalendarDaysIcon,
  CalendarSearchIcon,
  ClockIcon,
  MapPinIcon,
  RadioIcon,
} from '#ui/icons/icons.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { conferenceSessionPhase, groupConferenceSessionsByDay } from '../schedule.ts';
import type { ConferenceScheduleModel } from '../session/scheduleModel.ts';
import { useConferenceLink } from '../useConferenceLink.ts';
import './tools.css';

interface SessionLinkProps {
  slug: string;
  session: ConferenceSessionRecord;
  /**
   * Becomes aria-current="page" on the link. When false, the attribute is left out.
   */
  isCurrent: boolean;
}

/**
 * The spread result of linkTo holds the target and, for users who came from inside the
 * application, the navigation state that keeps its frame on the next page.
 */
function SessionLink({ slug, session, isCurrent }: SessionLinkProps) {
  const { t } = useTranslation();
  const linkTo = useConferenceLink();
  const { session_id, starts_at, ends_at, title, speakers, track, room } = session;
  // Missing and empty values are dropped before joining, so no separator is left dangling: "Data"
  // and "B2" give "Data · B2", a room alone gives "B2". With neither, the text is empty and the
  // line with the map pin isn't drawn.
  const details = [track, room].filter(Boolean).join(' · ');
  return (
    <Link
      {...linkTo(appRoutes.conferenceSession(slug, session_id))}
      aria-current={isCurrent ? 'page' : undefined}
      className="vl-conference-slot"
    >
      <span className="vl-conference-slot__when">
        <ClockIcon size={13} />
        <time dateTime={starts_at}>{formatTimeOfDay(starts_at)}</time>
        {ends_at && <span>- {formatTimeOfDay(ends_at)}</span>}
        {conferenceSessionPhase(session) === 'live' && (
          <em>
            <RadioIcon size={13} />
            {t('conference.liveBadge')}
          </em>
        )}
      </span>
      <b>{title}</b>
      {speakers.length > 0 && <span>{speakers.map(({ name }) => name).join(' · ')}</span>}
      {details && (
        <span className="vl-conference-slot__where">
          <MapPinIcon size={13} />
          {details}
        </span>
      )}
    </Link>
  );
}

interface ConferenceScheduleNavProps {
  slug: string;
  /** Id of the session that is shown. */
  sessionId: number;
  /**
   * memo compares this by reference, so a changed schedule has to arrive as a new object for the
   * list to follow it.
   */
  schedule: ConferenceScheduleModel;
}

/** Shows the programme beside a session, day by day, with links to all sessions. */
export const ConferenceScheduleNav = memo(function ConferenceScheduleNav({
  slug,
  sessionId,
  schedule,
}: ConferenceScheduleNavProps) {
  const { t } = useTranslation();
  // Loading takes precedence over an error, and an error over the empty state, so at most one of
  // the three is shown. The button for more sessions is disabled during loading and hidden after
  // an error, which leaves retrying as the way forward.
  const { sessions, loading, error, errorCause, hasMore, loadMore, retry } = schedule;
  // Derived on each render from all sessions loaded so far, so there is no second copy to keep in
  // step with the model.
  const days = groupConferenceSessionsByDay(sessions);
  return (
    <nav aria-label={t('conference.scheduleTitle')} className="vl-conference-programme">
      {days.map(({ key, date, sessions: ofDay }) => (
        <section key={key}>
          <h3>
            <CalendarDaysIcon size={14} />
            {formatDayHeading(date)}
          </h3>
          <ol>
            {ofDay.map((session) => (
              <li key={session.session_id}>
                <SessionLink
                  slug={slug}
                  session={session}
                  isCurrent={session.session_id === sessionId}
                />
              </li>
            ))}
          </ol>
        </section>
      ))}
      {loading && <Spinner size={18} />}
      {!loading && error && (
        <LoadFailedView variant="inline" message={error} cause={errorCause} onRetry={retry} />
      )}
      {!loading && !error && days.length === 0 && (
        <EmptyState compact icon={CalendarSearchIcon} title={t('conference.noMatchingSessions')} />
      )}
      {hasMore && !error && (
        <Button variant="ghost" size="sm" disabled={loading} onClick={loadMore}>
          {t('common.loadMore')}
        </Button>
      )}
    </nav>
  );
});
