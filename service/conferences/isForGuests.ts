import { timestampMs } from '@bufbuild/protobuf/wkt';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import type { ConferenceSession } from '#schema/vorlane/conference/v1/session_pb.ts';
import type { Store } from '../store.ts';
import { broadcastRecordingOf } from './broadcastRecording.ts';
import { existingStretchesOf, linesInRecording, publicPartsOf } from './publicParts.ts';
import { sentVideos } from './sentVideos.ts';

/** Whether a broadcast has no content and won't get any: its recordings were deleted, or nothing was recorded. */
export function isEmpty(store: Store, broadcast: ConferenceBroadcast): boolean {
  if (broadcast.live) return false;
  const { files, expected } = sentVideos(store, broadcast);
  return existingStretchesOf(store, broadcast).length + files.length + expected === 0;
}

/**
 * Whether somebody certainly spoke on the air after the given time. Pauses are not recorded, so a line may have been
 * spoken later than its place in the recording says.
 */
const wasHeardAfter = (store: Store, broadcast: ConferenceBroadcast, timeMs: number) =>
  publicPartsOf(store, broadcast).some((part) =>
    linesInRecording(store, part).some(
      ({ startMs }) => part.startedAtMs + Number(startMs) >= timeMs,
    ),
  );

/**
 * Whether a broadcast has ended as a rehearsal, and still is one: nobody spoke in it after the planned start of its
 * session. If the organizer changes the start, a rehearsal can become a talk, but a broadcast that ended as a talk stays
 * one.
 */
function isRehearsal(
  store: Store,
  { startsAt }: ConferenceSession,
  broadcast: ConferenceBroadcast,
): boolean {
  const startMs = timestampMs(startsAt!);
  const { rehearsedUntil } = broadcastRecordingOf(store, broadcast) ?? {};
  if (!broadcast.endedAt || rehearsedUntil === undefined || rehearsedUntil >= startMs) return false;
  if (timestampMs(broadcast.endedAt) < startMs) return true;
  // Sound that was recorded without a network arrives after the end of the broadcast, so look at the transcript, too.
  return !wasHeardAfter(store, broadcast, startMs);
}

/** Whether guests may see a broadcast. Rehearsals are hidden. */
export const isForGuests = (
  store: Store,
  session: ConferenceSession,
  broadcast: ConferenceBroadcast,
): boolean => !isRehearsal(store, session, broadcast) && !isEmpty(store, broadcast);
