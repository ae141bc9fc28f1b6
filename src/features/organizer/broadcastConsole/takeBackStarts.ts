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

/** The service can't open a broadcast for a request that is older than this. */
const longestOpeningMs = 60_000;

/**
 * Ends the broadcast that the service may have opened although its response was lost. Returns whether the stored
 * request can be deleted.
 */
async function takeBack(
  userId: number,
  { conference_id, session_id, key, askedAtMs }: UnansweredStart,
): Promise<boolean> {
  const session = { conference_id, session_id };
  const broadcasts = await readOrganizerBroadcasts(session);
  // Without an open broadcast, repeating the request below would open one.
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

/** Ends broadcasts that the service may have opened although its response was lost. */
export async function takeBackStarts(
  userId: number,
  session?: ConferenceSessionIds,
): Promise<void> {
  for (const start of unansweredStarts(userId)) {
    if (session && !sameConferenceSession(start, session)) continue;
    await ifFree(startLock(start), async () => {
      const latest = unansweredStart(start).read();
      // Another window has already started this broadcast successfully, so don't end it.
      if (latest?.key !== start.key) return;
      const isSettled = await takeBack(userId, latest).catch(isRefusal);
      if (isSettled) unansweredStart(start).remove();
    });
  }
}
