/*
 * Turns sessions into a list of links, in the order in which they are given. For each session the
 * state is worked out first, because both the badge and the words at the end of the row depend on
 * it. The place is put together from the session and its venue, and details that are empty leave
 * no gap or icon behind.
 */
import { Link } from 'react-router';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { appRoutes } from '#routing/paths.ts';
import {
  ArrowRightIcon,
  CircleCheckIcon,
  ClockIcon,
  FileTextIcon,
  HourglassIcon,
  type IconComponent,
  MapPinIcon,
  RadioIcon,
  UsersIcon,
} from '#ui/icons/icons.ts';
import { type SessionState, sessionState } from '../sessionState.ts';
import { speakerNames } from '../speakerNames.ts';
import { useConferenceLink } from '../useConferenceLink.ts';

interface ConferenceAgendaListProps {
  slug: string;
  sessions: ConferenceSessionRecord[];
  venues: ConferenceVenueRecord[];
  /** Ids of the sessions that still count as live although their broadcast has ended. */
  processing: ReadonlySet<number>;
}

/**
 * `Record` demands an entry for each `SessionState`, so a state added to that type won't compile
 * until it has a badge here.
 */
const badges: Record<SessionState, [IconComponent, TextKey]> = {
  live: [RadioIcon, 'conference.liveBadge'],
  processing: [HourglassIcon, 'conference.badge.processing'],
  done: [CircleCheckIcon, 'conference.venueEnded'],
  upcoming: [ClockIcon, 'conference.sessionUpcoming'],
};

function StateBadge({ state, hasMinutes }: { state: SessionState; hasMinutes: boolean }) {
  const { t } = useTranslation();
  // Minutes change the badge of a finished session and no other. A live session with `has_minutes`
  // still shows the live badge, and a finished one without minutes shows that it has ended.
  const [Icon, label]: [IconComponent, TextKey] =
    state === 'done' && hasMinutes ? [FileTextIcon, 'conference.minutesReady'] : badges[state];
  return (
    <small className="vl-conference-state" data-state={state}>
      <Icon size={13} />
      {t(label)}
    </small>
  );
}

/**
 * The venue's location takes precedence over the session's room. A venue “Harbour House” at “Pier
 * 3” gives “Harbour House · Pier 3”, even if the room is “Hall A”. Without a venue, the room
 * stands alone. The set prevents “Hall A · Hall A” when venue and room have the same name, and
 * with nothing known the result is empty.
 */
const placeOf = ({ room }: ConferenceSessionRecord, venue?: ConferenceVenueRecord): string =>
  [...new Set([venue?.name, venue?.location || room])].filter(Boolean).join(' · ');

/** Lists the sessions of a day, each with a link to its page. */
export function ConferenceAgendaList({
  slug,
  sessions,
  venues,
  processing,
}: ConferenceAgendaListProps) {
  const { t } = useTranslation();
  const linkTo = useConferenceLink();
  return (
    <ol className="vl-conference-sessions">
      {sessions.map((session) => {
        const { session_id, title, description, starts_at, ends_at, has_minutes } = session;
        // `processing` has to be passed along, because the record alone still counts such a
        // session as live.
        const state = sessionState(session, processing);
        // Stays undefined if no venue has this id; `placeOf` then falls back to the room.
        const venue = venues.find(({ venue_id }) => venue_id === session.venue_id);
        const location = placeOf(session, venue);
        const names = speakerNames(session);
        // The whole row is one link, so nothing inside it should be a link or button of its own. A
        // session without an end shows its start alone. The invitation to watch appears for the
        // state `live`; a session in processing gets the same words as a finished or coming one.
        return (
          <li key={session_id}>
            <Link {...linkTo(appRoutes.conferenceSession(slug, session_id))}>
              <span className="vl-conference-sessions__time">
                <time dateTime={starts_at}>{formatTimeOfDay(starts_at)}</time>
                {ends_at && <time dateTime={ends_at}>{formatTimeOfDay(ends_at)}</time>}
              </span>
              <span className="vl-conference-sessions__text">
                <b>{title}</b>
                {description && <span className="line-clamp-2 wrap-anywhere">{description}</span>}
                <span className="vl-conference-sessions__about">
                  <StateBadge state={state} hasMinutes={has_minutes} />
                  {location && (
                    <small>
                      <MapPinIcon size={13} />
                      {location}
                    </small>
                  )}
                  {names && (
                    <small>
                      <UsersIcon size={13} />
                      {names}
                    </small>
                  )}
                  <span className="ml-auto font-medium text-accent">
                    {t(state === 'live' ? 'conference.watchLive' : 'conference.openSession')}
                    <ArrowRightIcon size={14} />
                  </span>
                </span>
              </span>
            </Link>
          </li>
        );
      })}
    </ol>
  );
}
