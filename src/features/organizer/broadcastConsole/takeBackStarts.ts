import { ifFree } from '#base/locks.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';
import { type ConferenceSessionIds, sameConferenceSession } from '#models/conferences/target.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { isOpenBroadcast } from '../broadcasts/isOpenBroadcast.ts';
import { readOrganizerBroadcasts } from '#models/conferences/readOrganizerBroadcasts.ts';
import {
  startLock,
  type UnansweredStart,
  unansweredStart,
  unansweredStarts,
} from './unansweredStart.ts';
import { withdrawBroadcast } from './withdrawBroadcast.ts';

/** What the service has not opened by then it never will. */
const longestOpeningMs = 60_000;

/** Tells whether nothing is left of it. */
async function takeBack(
  userId: number,
  { conference_id, session_id, key, askedAtMs }: UnansweredStart,
): Promise<boolean> {
  const session = { conference_id, session_id };
  const broadcasts = await readOrganizerBroadcasts(session);
  // To ask for it would open it.
  if (!broadcasts.some(({ broadcast }) => isOpenBroadcast(broadcast)))
    return Date.now() - askedAtMs > longestOpeningMs;
  const { broadcast_id } = await organizerBroadcastApi.prepareConferenceBroadcast(
    conference_id,
    session_id,
    key,
  );
  await withdrawBroadcast(userId, { ...session, broadcast_id });
  return true;
}

/** Ends the broadcasts that the service may have opened without an answer, and that nobody has asked for again. */
export async function takeBackStarts(
  userId: number,
  session?: ConferenceSessionIds,
): Promise<void> {
  for (const start of unansweredStarts(userId)) {
    if (session && !sameConferenceSession(start, session)) continue;
    await ifFree(startLock(start), async () => {
      const asked = unansweredStart(start).read();
      // Another window has begun it again meanwhile, and is on the air.
      if (asked?.key !== start.key) return;
      const isSettled = await takeBack(userId, asked).catch(isRefusal);
      if (isSettled) unansweredStart(start).remove();
    });
  }
}
