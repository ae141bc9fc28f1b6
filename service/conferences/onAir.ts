import { timestampMs } from '@bufbuild/protobuf/wkt';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { isStillRecording } from '../moments/recordingDevice.ts';
import type { Store } from '../store.ts';
import {
  type BroadcastRecording,
  type BroadcastRef,
  broadcastRecordingOf,
  nothingRecorded,
  putRecording,
  type Stretch,
} from './broadcastRecording.ts';
import { arrivedOf } from './publicParts.ts';

/** Returns a recording with the current time as the end of its public part, unless the recording has already ended. */
function endedNow(store: Store, stretch: Stretch): Stretch {
  const { uid, momentId, runId, left } = stretch;
  if (left || !isStillRecording(store, uid, momentId)) return stretch;
  const arrivedMs = arrivedOf(store, stretch);
  const events = store.runEvents.of(runId).last;
  return { ...stretch, left: { atMs: Date.now(), arrivedMs, events } };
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
