import { timestampMs } from '@bufbuild/protobuf/wkt';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { isStillRecording, snapshotOf } from '../moments/recordingDevice.ts';
import type { Store } from '../store.ts';
import { isStop, linesIn } from '../summary/runEvents.ts';
import { type BroadcastRef, type Stretch, stretchesOf } from './broadcastRecording.ts';

/**
 * A recording that ends within this time after its broadcast is public as a whole, because its device needs some time
 * to stop.
 */
export const lastWordsMs = 5000;

/** Returns how much of a recording has reached the service, in milliseconds. */
export const arrivedOf = (store: Store, { uid, momentId }: Stretch) =>
  Number(snapshotOf(store, uid, momentId)?.watermarks?.durableAudio?.mediaEndMs ?? 0);

/**
 * Returns the length of a live recording without other recordings that users have added to its moment, in milliseconds.
 * Returns undefined if only the moment tells the length, because the live sound may have ended earlier than the
 * recording.
 */
function liveLengthOf(store: Store, { uid, momentId, left }: Stretch): number | undefined {
  const { captureBoundary, watermarks } = snapshotOf(store, uid, momentId) ?? {};
  // After a pause, the length of the moment could make private words public, so rather leave out a part of the talk.
  if (watermarks?.fullRecordingRecoveryRequired && !left?.isPaused) return undefined;
  const end = captureBoundary ?? watermarks?.durableAudio;
  return end && Number(end.mediaEndMs);
}

/** What the audience of a broadcast may hear and read of one recording, and its place in the replay. */
export interface PublicPart extends Stretch {
  /** In milliseconds since the epoch, by the clock of the device that recorded. */
  startedAtMs: number;
  /** The position in the recording at which its public part ends. Undefined if the whole recording is public. */
  publicUntilMs?: number;
  /** Grows until all sound has arrived. Later recordings then begin later in the replay. */
  lengthMs: number;
  offsetMs: number;
}

/** Returns how much of a recording certainly existed at the time of an event, in milliseconds. */
function recordedBy({ event: { case: kind, value } }: RunEvent): number {
  if (kind === 'asrFinal') return Number(value.startMs + value.durationMs);
  return kind === 'recordingState' ? Number(value.watermarks?.durableAudio?.mediaEndMs ?? 0) : 0;
}

/**
 * Returns where the public part of a recording ends, in milliseconds, or undefined if the whole recording is public.
 * Nobody records faster than time passes: if a recording is 20 minutes long when its broadcast has been over for 5, at
 * least 15 minutes were on the air. Sound that arrived late is public only up to there, because a device that seemed to
 * record without a network may have slept.
 */
function publicEndOf(
  store: Store,
  stretch: Stretch,
  { recordedMs, startedAtMs, isLast }: { recordedMs: number; startedAtMs: number; isLast: boolean },
): number | undefined {
  const { uid, momentId, runId, left } = stretch;
  if (!left) return undefined;
  const { events } = store.runEvents.of(runId);
  const msAfterPublicPart = (timeMs: number) => Math.max(0, timeMs - left.atMs);
  /** Returns how much was certainly public, if the recording was `lengthMs` long at the given time. */
  const certainlyPublicMs = (lengthMs: number, timeMs: number) =>
    lengthMs - msAfterPublicPart(timeMs);
  const certainMs = events.map((event) =>
    certainlyPublicMs(recordedBy(event), timestampMs(event.createdAt!)),
  );
  const endEvent = events.find((event) => isStop(event) || event.event.case === 'sessionCompleted');
  if (endEvent || !isStillRecording(store, uid, momentId)) {
    // Without a live connection, only the clock of the device tells when the recording ended.
    const endMs = endEvent ? timestampMs(endEvent.createdAt!) : startedAtMs + recordedMs;
    if (isLast && msAfterPublicPart(endMs) < lastWordsMs) return undefined;
    certainMs.push(certainlyPublicMs(liveLengthOf(store, stretch) ?? recordedMs, endMs));
  }
  return Math.min(left.recordedMs ?? Infinity, Math.max(left.arrivedMs ?? 0, ...certainMs));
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
