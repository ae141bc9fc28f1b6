import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';
import { isStillRecording } from '../moments/playback.ts';
import type { Store } from '../store.ts';

/** A recording that is or was on the air in a broadcast. In stored data, a list of them is called `stretches`. */
export interface OnAirPart {
  uid: number;
  /** While the broadcast is live, the audience gets the events of this run. */
  runId: string;
  /** The key of the stored transcript. */
  momentId: string;
  /**
   * Set when the recording has left the air while its device continued. `recordedMs` is how long the recording may have
   * been at that time, `arrivedMs` how much of it the service had, and `events` the number of the last public event.
   * The lengths are undefined if the recording was added to its broadcast only later.
   */
  left?: { atMs: number; recordedMs?: number; arrivedMs?: number; events: number };
}

/**
 * A recording that ends within this time after its broadcast is public as a whole, because its device needs some time
 * to stop.
 */
export const lastWordsMs = 5000;

function snapshotOf({ collections }: Store, { uid, runId }: OnAirPart) {
  const { sessionId = '' } = collections.runs.find(uid, runId) ?? {};
  return collections.recordings.find(uid, sessionId)?.snapshot;
}

/** Returns how much of a recording has reached the service, in milliseconds. */
export const arrivedOf = (store: Store, part: OnAirPart) =>
  Number(snapshotOf(store, part)?.watermarks?.durableAudio?.mediaEndMs ?? 0);

/**
 * Takes a recording off the air, so that what is recorded from now on is private. A recording that has ended stays as
 * it is.
 */
export function leaveAir(store: Store, part: OnAirPart): OnAirPart {
  const { uid, runId, left } = part;
  if (left || !isStillRecording(store, uid, runId)) return part;
  const atMs = Date.now();
  const { captureReady, updatedAt } = snapshotOf(store, part) ?? {};
  const arrivedMs = arrivedOf(store, part);
  // Without a network, the device may have recorded sound that arrives later.
  const missingMs = captureReady ? Math.max(0, atMs - timestampMs(updatedAt!)) : 0;
  const events = store.runEvents.of(runId).last;
  return { ...part, left: { atMs, recordedMs: arrivedMs + missingMs, arrivedMs, events } };
}

/**
 * Ends the public part of a recording with its broadcast. Used when a device adds its recording only after the
 * broadcast has ended. The audience got no events of this recording.
 */
export const endOnAir = (part: OnAirPart, endedAt: Timestamp): OnAirPart => ({
  ...part,
  left: { atMs: timestampMs(endedAt), events: 0 },
});
