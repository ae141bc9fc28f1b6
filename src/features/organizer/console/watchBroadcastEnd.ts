import { abortableDelay } from '#base/abortable.ts';
import type { BroadcastIds } from '#features/recorder/conference/broadcastMarkers.ts';
import { readOwnBroadcasts } from '../broadcasts/readOwnBroadcasts.ts';

/** In milliseconds. */
const interval = 10_000;

/** Resolves once somebody else has ended the broadcast. Fails when the signal ends the watch. */
export async function untilBroadcastEnds(
  broadcast: BroadcastIds,
  signal: AbortSignal,
): Promise<void> {
  for (;;) {
    await abortableDelay(interval, signal);
    // Whoever cannot ask now asks again.
    const broadcasts = await readOwnBroadcasts(broadcast).catch(() => []);
    signal.throwIfAborted();
    const ours = broadcasts.find((each) => each.broadcast.broadcast_id === broadcast.broadcast_id);
    if (ours?.broadcast.ended_at || ours?.broadcast.resumable === false) return;
  }
}
