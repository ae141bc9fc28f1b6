import { type Timestamp, timestampDate, timestampFromMs } from '@bufbuild/protobuf/wkt';
import type { ConferenceSession } from '#schema/vorlane/conference/v1/session_pb.ts';
import type { Collections } from '../collections.ts';

const halfHourMs = 30 * 60_000;

const msOf = (time: Timestamp) => timestampDate(time).getTime();

/** Returns when the current half hour began, in milliseconds since the epoch. */
export const thisHalfHour = () => Math.floor(Date.now() / halfHourMs) * halfHourMs;

/**
 * Moves a whole conference, so that the given session begins with the current half hour. Does nothing while this
 * session is taking place.
 */
export function rescheduleConference(
  { sessions, conferences }: Collections,
  uid: number,
  { conferenceId, startsAt, endsAt }: ConferenceSession,
) {
  const now = Date.now();
  const start = msOf(startsAt!);
  const end = endsAt ? msOf(endsAt) : start + halfHourMs;
  if (start <= now && now < end) return;
  const step = thisHalfHour() - start;
  const moved = (time: Timestamp) => timestampFromMs(msOf(time) + step);
  const all = sessions.of(uid).filter((session) => session.conferenceId === conferenceId);
  for (const session of all)
    sessions.put(uid, session.sessionId, {
      ...session,
      startsAt: moved(session.startsAt!),
      endsAt: session.endsAt && moved(session.endsAt),
    });
  const starts = all.map((session) => msOf(session.startsAt!) + step);
  const conference = conferences.get(uid, conferenceId);
  conferences.put(uid, conferenceId, {
    ...conference,
    startsOn: timestampFromMs(Math.min(...starts)),
    endsOn: timestampFromMs(Math.max(...starts)),
  });
}
