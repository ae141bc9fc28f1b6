import { timestampMs } from '@bufbuild/protobuf/wkt';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { isStillRecording, snapshotOf } from '../moments/recordingDevice.ts';
import type { Store } from '../store.ts';
import { isStop, linesIn } from '../summary/runEvents.ts';
import { type BroadcastRef, type Stretch, stretchesOf } from './broadcastRecording.ts';

/**
 * A recording that ends within this time after its broadcast is public as a whole, because its device needs some time
 * to stop.
 */
const lastWordsMs = 5000;

/** Returns how much of a recording has reached the service, in milliseconds. */
export const arrivedOf = (store: Store, { uid, momentId }: Stretch) =>
  Number(snapshotOf(store, uid, momentId)?.watermarks?.durableAudio?.mediaEndMs ?? 0);

/** What the audience of a broadcast may hear and read of one recording, and its place in the replay. */
export interface PublicPart extends Stretch {
  /** In milliseconds since the epoch, by the clock of the device that recorded. */
  startedAtMs: number;
  /** The position in the recording at which its public part ends. Undefined if the whole recording is public. */
  publicUntilMs?: number;
  /**
   * Can grow until the recording has ended and all its sound has arrived. Later recordings then begin later in the replay.
   */
  lengthMs: number;
  offsetMs: number;
}

/**
 * Returns where the public part of a recording ends, in milliseconds, or undefined if the whole recording is public.
 * Nobody records faster than time passes: if a recording stops 20 seconds after its public part, everything but its last
 * 20 seconds was recorded before. While the device is still recording, only sound that had arrived before the end is
 * certainly public.
 */
function publicEndOf(
  store: Store,
  { uid, momentId, runId, left }: Stretch,
  { recordedMs, startedAtMs, isLast }: { recordedMs: number; startedAtMs: number; isLast: boolean },
): number | undefined {
  if (!left) return undefined;
  const { atMs, arrivedMs = 0 } = left;
  const stop = store.runEvents
    .of(runId)
    .events.find((event) => isStop(event) || event.event.case === 'sessionCompleted');
  if (!stop && isStillRecording(store, uid, momentId)) return arrivedMs;
  // Without a live connection, only the clock of the device tells when the recording stopped.
  const stoppedAtMs = stop ? timestampMs(stop.createdAt!) : startedAtMs + recordedMs;
  const lateMs = stoppedAtMs - atMs;
  if (isLast && lateMs < lastWordsMs) return undefined;
  // The moment may be longer than its live recording, because users can add other recordings to it.
  const { captureBoundary, watermarks } = snapshotOf(store, uid, momentId) ?? {};
  const liveEnd = captureBoundary ?? watermarks?.durableAudio;
  const lengthMs = Number(liveEnd?.mediaEndMs ?? recordedMs);
  return Math.max(arrivedMs, lengthMs - Math.max(0, lateMs));
}

/** Returns the recordings of a broadcast that were not deleted. */
export const existingStretchesOf = (store: Store, broadcast: BroadcastRef) =>
  stretchesOf(store, broadcast).filter(
    ({ uid, momentId, runId }) =>
      store.collections.moments.find(uid, momentId) ?? store.collections.runs.find(uid, runId),
  );

/** Returns the public parts of all recordings of a broadcast, in the order in which the replay plays them. */
export function publicPartsOf(store: Store, broadcast: BroadcastRef): PublicPart[] {
  const { moments, runs } = store.collections;
  const kept = existingStretchesOf(store, broadcast);
  let endMs = 0;
  return kept.map((stretch) => {
    const { uid, runId, momentId } = stretch;
    const { moment } = moments.find(uid, momentId) ?? {};
    const recordedMs = (moment?.durationSec ?? 0) * 1000;
    const startedAt = moment?.occurredAt ?? runs.find(uid, runId)?.createdAt;
    const startedAtMs = startedAt ? timestampMs(startedAt) : 0;
    const isLast = stretch === kept.at(-1);
    const publicUntilMs = publicEndOf(store, stretch, { recordedMs, startedAtMs, isLast });
    const lengthMs =
      publicUntilMs === undefined
        ? recordedMs
        : Math.min(publicUntilMs, Math.max(recordedMs, arrivedOf(store, stretch)));
    const offsetMs = endMs;
    endMs += lengthMs;
    return { ...stretch, startedAtMs, publicUntilMs, lengthMs, offsetMs };
  });
}

/** Returns the public lines of a recording, with their times in the recording. */
export function linesInRecording(
  { collections, runEvents }: Store,
  { uid, momentId, runId, publicUntilMs = Infinity }: PublicPart,
): TranscriptSegment[] {
  const lines =
    collections.transcripts.find(uid, momentId)?.segments ?? linesIn(runEvents.of(runId).events);
  return lines.filter(({ startMs, durationMs = 0n }) => startMs + durationMs <= publicUntilMs);
}

/** Returns the public lines of a recording, with their times in the replay. */
export const linesInReplay = (store: Store, part: PublicPart): TranscriptSegment[] =>
  linesInRecording(store, part).map((line) => ({
    ...line,
    startMs: line.startMs + BigInt(part.offsetMs),
  }));

/** Returns all public lines of a broadcast so far, with their times in the replay. */
export const linesOf = (store: Store, broadcast: BroadcastRef) =>
  publicPartsOf(store, broadcast).flatMap((part) => linesInReplay(store, part));
