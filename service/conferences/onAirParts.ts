import { setTimeout as wait } from 'node:timers/promises';
import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { isStillRecording } from '../moments/playback.ts';
import type { Store } from '../store.ts';
import { isStop, linesIn } from '../summary/runEvents.ts';

/** A recording that is or was on the air in a broadcast. In stored data, a list of them is called `stretches`. */
export interface OnAirPart {
  uid: number;
  /** While the broadcast is live, the audience gets the events of this run. */
  runId: string;
  /** The key of the stored transcript. */
  momentId: string;
  /**
   * Set when the recording has left the air while its device continued. `events` is the number of the last public
   * event.
   */
  left?: { atMs: number; recordedMs: number; arrivedMs?: number; events: number };
}

/**
 * A recording that ends within this time after its broadcast is public as a whole, because its device needs some time
 * to stop.
 */
const lastWordsMs = 5000;

const endOf = (events: RunEvent[]) =>
  events.find((event) => isStop(event) || event.event.case === 'sessionCompleted');

/** Returns when somebody last spoke on the air, in milliseconds since the epoch, or 0 if nobody did. */
export function lastSpeechMs({ runEvents }: Store, { runId, left }: OnAirPart): number {
  const heard = runEvents
    .of(runId)
    .events.filter(({ event }) => event.case?.startsWith('asr'))
    .filter(({ sequence }) => sequence <= (left?.events ?? Infinity));
  const isPartial = (place: number) => heard[place]?.event.case === 'asrPartial';
  // If a device goes to sleep in the middle of a line, the line is completed much later. So use the time of the partial
  // line.
  const last = heard.findLast((_, place) => isPartial(place) || !isPartial(place - 1));
  return last ? timestampMs(last.createdAt!) : 0;
}

/** Whether the device has stopped recording because the broadcast ended. */
function hasEndedWithBroadcast({ runEvents }: Store, { runId, left }: OnAirPart): boolean {
  const end = endOf(runEvents.of(runId).events);
  return end !== undefined && timestampMs(end.createdAt!) - left!.atMs < lastWordsMs;
}

function snapshotOf({ collections }: Store, { uid, runId }: OnAirPart) {
  const { sessionId = '' } = collections.runs.find(uid, runId) ?? {};
  return collections.recordings.find(uid, sessionId)?.snapshot;
}

/** Returns how much of a recording has reached the service, in milliseconds. */
const arrivedOf = (store: Store, part: OnAirPart) =>
  Number(snapshotOf(store, part)?.watermarks?.durableAudio?.mediaEndMs ?? 0);

/**
 * Returns where the public part of a recording ends, in milliseconds, or undefined if the whole recording is public.
 * Nobody records faster than time passes: if a recording is 20 minutes long when its broadcast has been over for 5, at
 * least 15 minutes were on the air. Sound that arrived late is public only up to there, because a device that seemed to
 * record without a network may have slept.
 */
function cutOf({ runEvents }: Store, { runId, left }: OnAirPart, lengthMs: number) {
  if (!left) return undefined;
  const { atMs, recordedMs, arrivedMs = 0 } = left;
  const { events } = runEvents.of(runId);
  const end = endOf(events);
  /** Returns how much of the recording certainly existed at the time of an event. */
  const recordedBy = (event: RunEvent): number => {
    const { case: kind, value } = event.event;
    if (event === end) return lengthMs;
    return kind === 'recordingState' ? Number(value.watermarks?.durableAudio?.mediaEndMs ?? 0) : 0;
  };
  const certain = events.map(
    (event) => recordedBy(event) - Math.max(0, timestampMs(event.createdAt!) - atMs),
  );
  return Math.min(recordedMs, Math.max(arrivedMs, ...certain));
}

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
  // Sound that was recorded without a network arrives later, but is public, too.
  const missingMs = captureReady ? Math.max(0, atMs - timestampMs(updatedAt!)) : 0;
  const events = store.runEvents.of(runId).last;
  return { ...part, left: { atMs, recordedMs: arrivedMs + missingMs, arrivedMs, events } };
}

/**
 * Ends the public part of a recording with its broadcast. Used when a device adds its recording only after the
 * broadcast has ended.
 */
export function endOnAir(store: Store, part: OnAirPart, endedAt: Timestamp): OnAirPart {
  const { uid, runId, momentId } = part;
  const { moment } = store.collections.moments.get(uid, momentId);
  const atMs = timestampMs(endedAt);
  const recordedMs = atMs - timestampMs(moment!.createdAt!);
  // If a talk was recorded without a network, its moment may be created after the broadcast. `recordedMs` is then
  // negative, and the whole talk is public.
  const isWhole = recordedMs < 0 || moment!.durationSec * 1000 < recordedMs + lastWordsMs;
  if (isWhole && !isStillRecording(store, uid, runId)) return part;
  // The audience got no events of this recording, because it was added too late.
  return { ...part, left: { atMs, recordedMs: Math.max(0, recordedMs), events: 0 } };
}

/** Waits until a device has had enough time to stop recording after its broadcast. */
export const untilSettled = ({ left }: OnAirPart): Promise<void> =>
  wait(Math.max(0, (left?.atMs ?? 0) + lastWordsMs - Date.now()), undefined, { ref: false });

/** The public part of a recording, and its place in the replay of the broadcast. */
export interface Aired extends OnAirPart {
  /** In milliseconds since the epoch, by the clock of the device that recorded. */
  startedAtMs: number;
  /** Where the public part ends. Undefined if the whole recording is public. */
  cutMs?: number;
  /** Grows until all sound has arrived. Later recordings then begin later in the replay. */
  lengthMs: number;
  offsetMs: number;
}

/** Returns the recordings that were not deleted. */
export const keptOf = ({ collections }: Store, parts: OnAirPart[]) =>
  parts.filter(
    ({ uid, momentId, runId }) =>
      collections.moments.find(uid, momentId) ?? collections.runs.find(uid, runId),
  );

/** Returns the public parts of all recordings in the order in which the replay plays them. */
export function airedOf(store: Store, parts: OnAirPart[]): Aired[] {
  const { moments, runs } = store.collections;
  const kept = keptOf(store, parts);
  let endMs = 0;
  return kept.map((part) => {
    const { uid, runId, momentId, left } = part;
    const isWhole = part === kept.at(-1) && left && hasEndedWithBroadcast(store, part);
    const recordedMs = (moments.find(uid, momentId)?.moment?.durationSec ?? 0) * 1000;
    const cutMs = isWhole ? undefined : cutOf(store, part, recordedMs);
    const lengthMs =
      cutMs === undefined
        ? recordedMs
        : Math.min(cutMs, Math.max(recordedMs, arrivedOf(store, part)));
    const offsetMs = endMs;
    endMs += lengthMs;
    const startedAt =
      moments.find(uid, momentId)?.moment?.occurredAt ?? runs.find(uid, runId)?.createdAt;
    const startedAtMs = startedAt ? timestampMs(startedAt) : 0;
    return { ...part, startedAtMs, cutMs, lengthMs, offsetMs };
  });
}

/** Who filmed a video of a broadcast, and when. */
export interface Filmed {
  uid: number;
  /** In milliseconds since the epoch, by the clock of the device that filmed. */
  startedAtMs: number;
}

/**
 * Returns the index of the user's latest recording that began before the video, or -1 if the user has no recording. If
 * the device's clock was set back, returns the user's first recording.
 */
export function indexOfFilmedPart(
  parts: Pick<Aired, 'uid' | 'startedAtMs'>[],
  { uid, startedAtMs }: Filmed,
): number {
  const first = parts.findIndex((part) => part.uid === uid);
  const latest = parts.findLastIndex((part) => part.uid === uid && part.startedAtMs <= startedAtMs);
  return Math.max(first, latest);
}

/** Returns the lines that were spoken on the air, with their times in the replay. */
export function wordsOf({ collections, runEvents }: Store, aired: Aired): TranscriptSegment[] {
  const { uid, momentId, runId, cutMs = Infinity, offsetMs } = aired;
  const lines =
    collections.transcripts.find(uid, momentId)?.segments ?? linesIn(runEvents.of(runId).events);
  return lines
    .filter(({ startMs, durationMs = 0n }) => startMs + durationMs <= cutMs)
    .map((line) => ({ ...line, startMs: line.startMs + BigInt(offsetMs) }));
}
