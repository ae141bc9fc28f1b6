import { abortableDelay } from '#base/abortable.ts';
import type { BroadcastIds } from './broadcastMarkers.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import { readOrganizerBroadcasts } from '#models/conferences/readOrganizerBroadcasts.ts';

/** In milliseconds. */
const interval = 10_000;
/** Whoever takes over ends the broadcast first, and opens their own within this time. */
const takeOverTime = 3000;

/** Another device sends in place of this one, or its user no longer organizes the session. */
export type BroadcastLoss = 'takenOver' | 'shutOut';

/**
 * Resolves once somebody else has ended the broadcast, or taken it from this device, with how that was. Fails when the
 * signal ends the watch.
 */
export async function untilBroadcastEnds(
  { broadcast_id, ...session }: BroadcastIds,
  signal: AbortSignal,
): Promise<{ loss?: BroadcastLoss }> {
  async function look(): Promise<{ hasEnded: boolean; loss?: BroadcastLoss }> {
    const listed = await readOrganizerBroadcasts(session).catch((failure: unknown) =>
      isShutOut(failure) ? ('shutOut' as const) : undefined,
    );
    signal.throwIfAborted();
    // Whoever cannot ask now asks again.
    if (!listed) return { hasEnded: false };
    if (listed === 'shutOut') return { hasEnded: true, loss: listed };
    const broadcasts = listed.map(({ broadcast }) => broadcast);
    // Who has ended it may have deleted it.
    const ours = broadcasts.find((each) => each.broadcast_id === broadcast_id);
    const isTakenOver = broadcasts.some(
      ({ live, sequence }) => live && sequence > (ours?.sequence ?? 0),
    );
    return {
      hasEnded: !ours || Boolean(ours.ended_at) || ours.resumable === false,
      loss: isTakenOver ? 'takenOver' : undefined,
    };
  }
  for (;;) {
    await abortableDelay(interval, signal);
    const first = await look();
    if (!first.hasEnded) continue;
    if (first.loss) return first;
    await abortableDelay(takeOverTime, signal);
    const later = await look();
    if (later.hasEnded) return later;
  }
}
