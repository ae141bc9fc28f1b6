import { abortableDelay } from '#base/abortable.ts';
import { readOrganizerBroadcasts } from '#models/conferences/readOrganizerBroadcasts.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import type { BroadcastIds } from './broadcastMarkers.ts';

/** In milliseconds. */
const interval = 10_000;

/** Whoever takes over ends the broadcast before they open their own, and may have to try that again for five minutes. */
export const takeOverLooks = 30;

/** Another device sends in place of this one, its user no longer organizes the session, or somebody has ended it. */
export type BroadcastLoss = 'takenOver' | 'shutOut' | 'ended';

async function findLoss({
  broadcast_id,
  ...session
}: BroadcastIds): Promise<BroadcastLoss | undefined> {
  const broadcasts = (await readOrganizerBroadcasts(session)).map(({ broadcast }) => broadcast);
  // Who has ended it may have deleted it.
  const ours = broadcasts.find((each) => each.broadcast_id === broadcast_id);
  if (ours && !ours.ended_at && ours.resumable !== false) return undefined;
  const isFollowed = broadcasts.some(
    ({ live, sequence }) => live && sequence > (ours?.sequence ?? 0),
  );
  return isFollowed ? 'takenOver' : 'ended';
}

/**
 * Resolves once the broadcast is no longer sent from this device, with the reason. One look may be mistaken: so many must
 * agree, unless another device sends already. Fails when the signal ends the watch.
 */
export async function untilBroadcastEnds(
  broadcast: BroadcastIds,
  signal: AbortSignal,
  looks = 2,
): Promise<BroadcastLoss> {
  let before: BroadcastLoss | undefined;
  let agreeing = 0;
  for (;;) {
    await abortableDelay(interval, signal);
    const loss = await findLoss(broadcast).catch((failure: unknown) =>
      isShutOut(failure) ? 'shutOut' : 'unknown',
    );
    signal.throwIfAborted();
    // Whoever cannot ask now asks again.
    if (loss === 'unknown') continue;
    agreeing = loss === before ? agreeing + 1 : 1;
    if (loss === 'takenOver' || (loss && agreeing >= looks)) return loss;
    before = loss;
  }
}
