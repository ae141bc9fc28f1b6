import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { HttpError } from '../core/httpError.ts';
import { isStillRecording } from '../moments/playback.ts';
import type { Store } from '../store.ts';
import {
  type BroadcastRecording,
  broadcastRecordingOf,
  isOf,
  nothingRecorded,
  putRecording,
  type Stretch,
  stretchesOf,
} from './broadcastRecording.ts';
import { arrivedOf, snapshotOf } from './publicParts.ts';

/**
 * Takes a recording off the air, so that what is recorded from now on is private. A recording that has ended stays as
 * it is.
 */
function leaveAir(store: Store, stretch: Stretch): Stretch {
  const { uid, runId, left } = stretch;
  if (left || !isStillRecording(store, uid, runId)) return stretch;
  const atMs = Date.now();
  const { captureReady, updatedAt } = snapshotOf(store, stretch) ?? {};
  const arrivedMs = arrivedOf(store, stretch);
  // Without a network, the device may have recorded sound that arrives later.
  const missingMs = captureReady ? Math.max(0, atMs - timestampMs(updatedAt!)) : 0;
  const events = store.runEvents.of(runId).last;
  return { ...stretch, left: { atMs, recordedMs: arrivedMs + missingMs, arrivedMs, events } };
}

/**
 * Ends the public part of a recording with its broadcast. Used when a device adds its recording only after the
 * broadcast has ended. The audience got no events of this recording.
 */
const endOnAir = (stretch: Stretch, endedAt: Timestamp): Stretch => ({
  ...stretch,
  left: { atMs: timestampMs(endedAt), events: 0 },
});

/** Takes the current recording off the air. What its device records from now on is private. */
export function takeOffAir(
  store: Store,
  broadcast: Pick<ConferenceBroadcast, 'broadcastId'>,
  about: Pick<BroadcastRecording, 'rehearsedUntil'> = {},
) {
  const recording = broadcastRecordingOf(store, broadcast) ?? nothingRecorded;
  const stretches = recording.stretches.map((stretch) => leaveAir(store, stretch));
  putRecording(store, broadcast.broadcastId, { ...recording, ...about, stretches });
}

/**
 * The longest interruption after which a sender goes back on the air. During a longer interruption, the user may have
 * said something private.
 */
const longestAbsenceMs = 60_000;

/** Puts a sender back on the air after a short interruption. The sound from the interruption becomes public, too. */
export function putBackOnAir(store: Store, broadcast: ConferenceBroadcast, uid: number) {
  const recording = broadcastRecordingOf(store, broadcast);
  const latest = recording?.stretches.at(-1);
  const isLeft = latest?.left && latest.uid === uid && isStillRecording(store, uid, latest.runId);
  if (!isLeft || broadcast.endedAt) return;
  if (Date.now() - latest.left!.atMs > longestAbsenceMs)
    throw new HttpError(
      409,
      'CONFERENCE_RECORDING_PRIVATE',
      'The recording has continued in private',
    );
  const stretches = recording!.stretches.with(-1, { ...latest, left: undefined });
  putRecording(store, broadcast.broadcastId, { ...recording!, stretches });
}

/** Puts a recording on the air, in place of the previous one. */
export function putOnAir(
  store: Store,
  broadcast: ConferenceBroadcast,
  next: Stretch,
  origin: Pick<BroadcastRecording, 'isOnlyRecorded' | 'isEarlier'>,
) {
  const { stretches, ...about } = broadcastRecordingOf(store, broadcast) ?? nothingRecorded;
  // Devices repeat this request after each reconnection, so the recording may already be in the list.
  if (stretches.some(isOf(next.uid, next.momentId)))
    return putBackOnAir(store, broadcast, next.uid);
  const earlier = stretches.map((stretch) => leaveAir(store, stretch));
  const { endedAt } = broadcast;
  const latest = endedAt && !origin.isOnlyRecorded ? endOnAir(next, endedAt) : next;
  const recording = { ...about, ...origin, stretches: [...earlier, latest] };
  putRecording(store, broadcast.broadcastId, recording);
}

/**
 * Takes senders off the air who no longer organize the conference. Their broadcasts stay open, so that a colleague can
 * continue them.
 */
export function takeStrangersOffAir(
  store: Store,
  owner: number,
  conferenceId: bigint,
  organizers: number[],
) {
  const sessions = store.collections.sessions
    .of(owner)
    .filter((session) => session.conferenceId === conferenceId)
    .map(({ sessionId }) => sessionId);
  for (const broadcast of store.collections.broadcasts.of(owner)) {
    const sender = stretchesOf(store, broadcast).at(-1)?.uid;
    const isStranger = sender !== undefined && !organizers.includes(sender);
    if (isStranger && sessions.includes(broadcast.sessionId)) takeOffAir(store, broadcast);
  }
}
