/*
 * Renders sessions as an ordered list of links with date, time, title and details. Entries appear
 * in the order of the given array, so the caller must sort them.
 */
import { Link } from 'react-router';
import { formatShortDate } from '#i18n/dates.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { appRoutes } from '#routing/paths.ts';
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import { speakerNames } from '../speakerNames.ts';
import { useConferenceLink } from '../useConferenceLink.ts';
import './frame.css';

function SessionEntry({ slug, session }: { slug: string; session: ConferenceSessionRecord }) {
  const linkTo = useConferenceLink();
  const { session_id, title, starts_at, room } = session;
  // Absent parts are removed before joining, so no stray dot remains. A session without speaker
  // names in room 'B2' shows 'B2', and one with neither shows no details line.
  const details = [speakerNames(session), room].filter(Boolean).join(' · ');
  return (
    <li>
      <Link {...linkTo(appRoutes.conferenceSession(slug, session_id))}>
        <time dateTime={starts_at}>
          <span>{formatShortDate(starts_at)}</span>
          <b>{formatTimeOfDay(starts_at)}</b>
        </time>
        <span className="min-w-0 flex-1">
          <b>{title}</b>
          {details && <small>{details}</small>}
        </span>
        <ChevronRightIcon size={16} />
      </Link>
    </li>
  );
}

interface SessionLinksProps {
  slug: string;
  /**
   * The session_id serves as the React key and so must be unique within this array.
   */
  sessions: ConferenceSessionRecord[];
}

/** Lists some sessions of a conference, each with a link to its page. */
export const SessionLinks = ({ slug, sessions }: SessionLinksProps) => (
  <ol className="vl-conference-session-links">
    {sessions.map((session) => (
      <SessionEntry key={session.session_id} slug={slug} session={session} />
    ))}
  </ol>
);
