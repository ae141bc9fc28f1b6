import { setTimeout as wait } from 'node:timers/promises';
import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { isStillMade } from '../moments/playback.ts';
import type { Store } from '../store.ts';
import { isStop, linesIn } from '../summary/runEvents.ts';

/** A recording, as long as it is on the air: from its beginning until its end, or until somebody takes it off. */
export interface Stretch {
  uid: number;
  /** Its events are what the audience reads while it is live. */
  runId: string;
  /** Under this id its transcript is filed. */
  momentId: string;
  /**
   * When it left the air while its device went on, how long it was by then, how much of that had arrived, and how much
   * of it was told.
   */
  left?: { atMs: number; recordedMs: number; arrivedMs?: number; events: number };
}

/** Whoever ends a broadcast ends its recording, too, maybe a little later. */
const lastWordsMs = 5000;

const endOf = (events: RunEvent[]) =>
  events.find((event) => isStop(event) || event.event.case === 'sessionCompleted');

/** Returns when somebody was last heard on the air, in milliseconds since the epoch, or 0 if nobody was. */
export function heardUntil({ runEvents }: Store, { runId, left }: Stretch): number {
  const heard = runEvents
    .of(runId)
    .events.filter(({ event }) => event.case?.startsWith('asr'))
    .filter(({ sequence }) => sequence <= (left?.events ?? Infinity));
  const isPartial = (place: number) => heard[place]?.event.case === 'asrPartial';
  // A line that was open when the device went to sleep is finished after it wakes, so its partial event tells the time.
  const last = heard.findLast((_, place) => isPartial(place) || !isPartial(place - 1));
  return last ? timestampMs(last.createdAt!) : 0;
}

/** Whether its device has stopped because the broadcast was over, and not later. */
function hasEndedWithBroadcast({ runEvents }: Store, { runId, left }: Stretch): boolean {
  const end = endOf(runEvents.of(runId).events);
  return end !== undefined && timestampMs(end.createdAt!) - left!.atMs < lastWordsMs;
}

function snapshotOf({ collections }: Store, { uid, runId }: Stretch) {
  const { sessionId = '' } = collections.runs.find(uid, runId) ?? {};
  return collections.recordings.find(uid, sessionId)?.snapshot;
}

/** How much of a recording was heard while it was made. */
const arrivedOf = (store: Store, stretch: Stretch) =>
  Number(snapshotOf(store, stretch)?.watermarks?.durableAudio?.mediaEndMs ?? 0);

/** Where the part ends that was on the air. Whoever had paused by then, or lost the page, may have gone on in private. */
function cutOf({ runEvents }: Store, { runId, left }: Stretch): number | undefined {
  if (!left) return undefined;
  const { recordedMs, arrivedMs = recordedMs } = left;
  const breaks = runEvents.of(runId).events.flatMap(({ event }) => {
    if (event.case !== 'recordingState') return [];
    const { audioSegment, captureBoundary } = event.value;
    return [audioSegment?.mediaStartMs, captureBoundary?.mediaEndMs].map(Number);
  });
  return Math.min(recordedMs, ...breaks.filter((breakMs) => breakMs >= arrivedMs));
}

/** What is recorded from now on is not for the audience. A recording that is over stays as it is. */
export function leaveAir(store: Store, stretch: Stretch): Stretch {
  const { uid, runId, left } = stretch;
  if (left || !isStillMade(store, uid, runId)) return stretch;
  const atMs = Date.now();
  const { captureReady, updatedAt } = snapshotOf(store, stretch) ?? {};
  const arrivedMs = arrivedOf(store, stretch);
  // What was said without a network is still to come.
  const missingMs = captureReady ? Math.max(0, atMs - timestampMs(updatedAt!)) : 0;
  const events = store.runEvents.of(runId).last;
  return { ...stretch, left: { atMs, recordedMs: arrivedMs + missingMs, arrivedMs, events } };
}

/** A device may say only after the end of a broadcast what it records for it: what came later is not for the audience. */
export function endOnAir(store: Store, stretch: Stretch, endedAt: Timestamp): Stretch {
  const { uid, runId, momentId } = stretch;
  const { moment } = store.collections.moments.get(uid, momentId);
  const atMs = timestampMs(endedAt);
  const recordedMs = atMs - timestampMs(moment!.createdAt!);
  // A talk that was recorded without a network comes whole, and late.
  const isWhole = recordedMs < 0 || moment!.durationSec * 1000 < recordedMs + lastWordsMs;
  if (isWhole && !isStillMade(store, uid, runId)) return stretch;
  // Nobody was told of it.
  return { ...stretch, left: { atMs, recordedMs: Math.max(0, recordedMs), events: 0 } };
}

/** Resolves once it shows whether a recording that has just left the air ends with its broadcast. */
export const untilSettled = ({ left }: Stretch): Promise<void> =>
  wait(Math.max(0, (left?.atMs ?? 0) + lastWordsMs - Date.now()), undefined, { ref: false });

/** What was on the air of a recording, and where it begins in the replay of its broadcast. */
export interface Aired extends Stretch {
  /** By the clock of its device. */
  startedAtMs: number;
  /** Nothing where all of it belongs to the audience. */
  cutMs?: number;
  /** Until the last of it has arrived, what follows begins earlier. */
  lengthMs: number;
  offsetMs: number;
}

/** Those that nobody has deleted. */
export const keptOf = ({ collections }: Store, stretches: Stretch[]) =>
  stretches.filter(
    ({ uid, momentId, runId }) =>
      collections.moments.find(uid, momentId) ?? collections.runs.find(uid, runId),
  );

/** The stretches of a broadcast as its replay has them, one behind the other. */
export function airedOf(store: Store, stretches: Stretch[]): Aired[] {
  const { moments, runs } = store.collections;
  const kept = keptOf(store, stretches);
  let endMs = 0;
  return kept.map((stretch) => {
    const { uid, runId, momentId, left } = stretch;
    const isWhole = stretch === kept.at(-1) && left && hasEndedWithBroadcast(store, stretch);
    const cutMs = isWhole ? undefined : cutOf(store, stretch);
    const recordedMs = (moments.find(uid, momentId)?.moment?.durationSec ?? 0) * 1000;
    const lengthMs =
      cutMs === undefined
        ? recordedMs
        : Math.min(cutMs, Math.max(recordedMs, arrivedOf(store, stretch)));
    const offsetMs = endMs;
    endMs += lengthMs;
    const startedAt =
      moments.find(uid, momentId)?.moment?.occurredAt ?? runs.find(uid, runId)?.createdAt;
    const startedAtMs = startedAt ? timestampMs(startedAt) : 0;
    return { ...stretch, startedAtMs, cutMs, lengthMs, offsetMs };
  });
}

/** A video of a broadcast, which the service may hear of long after it was filmed. */
export interface Filmed {
  uid: number;
  /** By the clock of its device. */
  startedAtMs: number;
}

/**
 * The place of the stretch to which a video belongs, or -1 until its device has said what it records. Each begins to
 * record before it films, unless its clock is set in between.
 */
export function turnOf(
  stretches: Pick<Aired, 'uid' | 'startedAtMs'>[],
  { uid, startedAtMs }: Filmed,
): number {
  const first = stretches.findIndex((stretch) => stretch.uid === uid);
  const latest = stretches.findLastIndex(
    (stretch) => stretch.uid === uid && stretch.startedAtMs <= startedAtMs,
  );
  return Math.max(first, latest);
}

/** What was said on the air, at the times of the replay. */
export function wordsOf({ collections, runEvents }: Store, aired: Aired): TranscriptSegment[] {
  const { uid, momentId, runId, cutMs = Infinity, offsetMs } = aired;
  const lines =
    collections.transcripts.find(uid, momentId)?.segments ?? linesIn(runEvents.of(runId).events);
  return lines
    .filter(({ startMs }) => startMs < cutMs)
    .map((line) => ({ ...line, startMs: line.startMs + BigInt(offsetMs) }));
}

/**
 * Returns when the last line of a broadcast was spoken, in milliseconds since the epoch, or 0 if it has no lines. The
 * real time may be later, because pauses are not recorded.
 */
export const spokenUntil = (store: Store, stretches: Stretch[]): number =>
  Math.max(
    0,
    ...airedOf(store, stretches).flatMap((aired) =>
      wordsOf(store, aired).map(
        ({ startMs }) => aired.startedAtMs + Number(startMs) - aired.offsetMs,
      ),
    ),
  );
