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
  /** Of the conference. */
  timeZone: string;
  /** The first day of the conference, like "2026-03-05"; absent once it has begun. */
  firstDay?: string;
  venues: ConferenceVenueRecord[];
  /** Who speaks in any session of the conference. */
  pool: ConferenceSessionSpeakerRecord[];
  /** Absent for a new one, and for one that is not there. */
  session?: ConferenceSessionRecord;
}

/** A session, with what its organizer can choose from for it. */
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
