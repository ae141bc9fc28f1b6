import { timestampMs } from '@bufbuild/protobuf/wkt';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { HttpError } from '../core/httpError.ts';
import { isStillRecording, snapshotOf } from '../moments/recordingDevice.ts';
import type { Store } from '../store.ts';
import {
  type BroadcastRecording,
  type BroadcastRef,
  broadcastRecordingOf,
  nothingRecorded,
  putRecording,
  type Stretch,
  stretchesOf,
} from './broadcastRecording.ts';
import { arrivedOf } from './publicParts.ts';

/** Returns a recording with the current time as the end of its public part, unless the recording has already ended. */
function endedNow(store: Store, stretch: Stretch): Stretch {
  const { uid, momentId, runId, left } = stretch;
  if (left || !isStillRecording(store, uid, momentId)) return stretch;
  const atMs = Date.now();
  const { updatedAt, captureReady } = snapshotOf(store, uid, momentId) ?? {};
  const arrivedMs = arrivedOf(store, stretch);
  // Without a network, the device may have recorded sound that arrives later. It may also have continued a recording that
  // is still paused here.
  const missingMs = updatedAt ? Math.max(0, atMs - timestampMs(updatedAt)) : 0;
  const events = store.runEvents.of(runId).last;
  const recordedMs = arrivedMs + missingMs;
  return { ...stretch, left: { atMs, recordedMs, arrivedMs, isPaused: !captureReady, events } };
}

/** Ends the public part of the current recording. What its device records from now on is private. */
export function endPublicPart(
  store: Store,
  broadcast: BroadcastRef,
  rehearsal: Pick<BroadcastRecording, 'rehearsedUntil'> = {},
) {
  const recording = broadcastRecordingOf(store, broadcast) ?? nothingRecorded;
  const stretches = recording.stretches.map((stretch) => endedNow(store, stretch));
  putRecording(store, broadcast.broadcastId, { ...recording, ...rehearsal, stretches });
}

/**
 * The longest interruption after which a recording becomes public again. During a longer interruption, the user may
 * have said something private.
 */
const longestInterruptionMs = 60_000;

/**
 * Continues the public part of the user's recording after a short interruption. The sound from the interruption becomes
 * public, too.
 */
export function resumePublicPart(store: Store, broadcast: ConferenceBroadcast, uid: number) {
  const recording = broadcastRecordingOf(store, broadcast) ?? nothingRecorded;
  const latest = recording.stretches.at(-1);
  if (broadcast.endedAt || !latest?.left || latest.uid !== uid) return;
  if (!isStillRecording(store, uid, latest.momentId)) return;
  if (Date.now() - latest.left.atMs > longestInterruptionMs)
    throw new HttpError(
      409,
      'CONFERENCE_RECORDING_PRIVATE',
      'The recording has continued in private',
    );
  const stretches = recording.stretches.with(-1, { ...latest, left: undefined });
  putRecording(store, broadcast.broadcastId, { ...recording, stretches });
}

/** Adds a recording to a broadcast, and ends the public part of the previous one. */
export function addRecording(
  store: Store,
  broadcast: ConferenceBroadcast,
  added: Stretch,
  origin: Pick<BroadcastRecording, 'isOnlyRecorded' | 'isEarlier'>,
) {
  const { stretches, ...about } = broadcastRecordingOf(store, broadcast) ?? nothingRecorded;
  const earlier = stretches.map((stretch) => endedNow(store, stretch));
  const { endedAt } = broadcast;
  // If a device adds its recording only after the broadcast has ended, the public part ends with the broadcast. The
  // audience got no events of this recording.
  const endOnAir =
    endedAt && !origin.isOnlyRecorded ? { atMs: timestampMs(endedAt), events: 0 } : undefined;
  const recording = { ...about, ...origin, stretches: [...earlier, { ...added, left: endOnAir }] };
  putRecording(store, broadcast.broadcastId, recording);
}

/**
 * Ends the public part of recordings whose users no longer organize the conference. Their broadcasts stay open, so that
 * a colleague can continue them.
 */
export function endPublicPartsOfFormerOrganizers(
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
    const isOrganizer = sender === undefined || organizers.includes(sender);
    if (!isOrganizer && sessions.includes(broadcast.sessionId)) endPublicPart(store, broadcast);
  }
}
