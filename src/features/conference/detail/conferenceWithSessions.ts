import { isoDayKey } from '#i18n/isoDayKey.ts';
import { normalizeSearchText } from '#i18n/normalizeSearchText.ts';
import type { ConferenceRecord, ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import type { CursorPage } from '#transport/calls/pages.ts';
import type { ConferenceDay } from '../schedule.ts';

/** Returns the wanted day or, without a match, the day of a live session, then today, then the first day. */
export function shownDay(
  days: ConferenceDay[],
  wantedDay: string | null,
): ConferenceDay | undefined {
  const today = isoDayKey(new Date());
  return (
    days.find(({ key }) => key === wantedDay) ??
    days.find(({ sessions }) => sessions.some(({ live }) => live)) ??
    days.find(({ key }) => key === today) ??
    days[0]
  );
}

export const tracksOf = (sessions: ConferenceSessionRecord[]): string[] => [
  ...new Set(sessions.map(({ track = '' }) => track.trim()).filter(Boolean)),
];

function searchTextOf({ title, description, track, room, speakers }: ConferenceSessionRecord) {
  const people = speakers.flatMap((speaker) => [speaker.name, speaker.title, speaker.affiliation]);
  return normalizeSearchText(
    [title, description, track, room, ...people].filter(Boolean).join(' '),
  );
}

export function matchingSessions(
  sessions: ConferenceSessionRecord[],
  { track, search }: { track: string; search: string },
): ConferenceSessionRecord[] {
  const normalizedQuery = normalizeSearchText(search);
  return sessions.filter(
    (session) =>
      (!track || session.track?.trim() === track) &&
      searchTextOf(session).includes(normalizedQuery),
  );
}

/** A conference with the sessions that have been loaded so far. */
export interface ConferenceWithSessions extends CursorPage<ConferenceSessionRecord> {
  conference: ConferenceRecord;
  venues: ConferenceVenueRecord[];
  /** Number of parts in which the sessions were loaded. */
  parts: number;
}
