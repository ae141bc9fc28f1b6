import { abortableDelay } from '#base/abortable.ts';
import type { BroadcastIds } from '#features/recorder/conference/broadcastMarkers.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { readOwnBroadcasts } from '../broadcasts/readOwnBroadcasts.ts';

/** In milliseconds. */
const interval = 10_000;
/** Whoever takes over ends the broadcast first, and opens their own within this time. */
const takeOverTime = 3000;

/**
 * Resolves once somebody else has ended the broadcast, with whether another device is now sending in its place. Fails when
 * the signal ends the watch.
 */
export async function untilBroadcastEnds(
  { broadcast_id, ...session }: BroadcastIds,
  signal: AbortSignal,
): Promise<{ isTakenOver: boolean }> {
  async function look() {
    const listed = await readOwnBroadcasts(session).catch((failure: unknown) =>
      isNotFoundError(failure) ? [] : undefined,
    );
    signal.throwIfAborted();
    // Whoever cannot ask now asks again.
    if (!listed) return { hasEnded: false, isTakenOver: false };
    const broadcasts = listed.map(({ broadcast }) => broadcast);
    // Who has ended it may have deleted it, or its session.
    const ours = broadcasts.find((each) => each.broadcast_id === broadcast_id);
    return {
      hasEnded: !ours || Boolean(ours.ended_at) || ours.resumable === false,
      isTakenOver: broadcasts.some(
        ({ live, sequence }) => live && sequence > (ours?.sequence ?? 0),
      ),
    };
  }
  for (;;) {
    await abortableDelay(interval, signal);
    const first = await look();
    if (!first.hasEnded) continue;
    if (first.isTakenOver) return first;
    await abortableDelay(takeOverTime, signal);
    const later = await look();
    if (later.hasEnded) return later;
  }
}
