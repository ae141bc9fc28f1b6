import { isoDayKey } from '#i18n/isoDayKey.ts';
import { organizerApi, programmeApi } from '#models/conferences/api.ts';
import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type {
  ConferenceSessionRecord,
  ConferenceSessionSpeakerRecord,
} from '#models/conferences/session.ts';
import { collectPages } from '#transport/calls/pages.ts';
import { findOwnConference } from '../../ownConference.ts';
import { sessionSpeakerPool } from './sessionForm.ts';

const mostPages = 10;

export interface EditedSession {
  conferenceId: number;
  /** The time zone of the conference. */
  timeZone: string;
  /** The first day of the conference, such as "2026-03-05". Undefined if the conference has begun. */
  firstDay?: string;
  venues: ConferenceVenueRecord[];
  /** The speakers of all sessions in this conference. */
  pool: ConferenceSessionSpeakerRecord[];
  /** Undefined if the session is new or doesn't exist. */
  session?: ConferenceSessionRecord;
}

/** Loads a session, with the venues and speakers that its organizer can choose. */
export async function readEditedSession(
  slug: string,
  target: 'new' | number,
): Promise<EditedSession> {
  const { conference_id: conferenceId } = await findOwnConference(slug);
  const [{ conference, venues }, { items }] = await Promise.all([
    organizerApi.getOrganizerConference(conferenceId),
    collectPages(
      (page_token) =>
        programmeApi.listOrganizerConferenceSessions(conferenceId, { limit: 100, page_token }),
      mostPages,
    ),
  ]);
  const session = items.find(({ session_id }) => session_id === target);
  const { time_zone: timeZone, starts_on = '' } = conference;
  const firstDay =
    Date.parse(starts_on) > Date.now() ? isoDayKey(starts_on, timeZone || undefined) : undefined;
  return { conferenceId, timeZone, firstDay, venues, pool: sessionSpeakerPool(items), session };
}
