import { timestampFromMs, timestampMs } from '@bufbuild/protobuf/wkt';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { HttpError } from '../core/httpError.ts';
import { isStillRecording } from '../moments/recordingDevice.ts';
import type { Store } from '../store.ts';
import { broadcastRecordingOf, stretchesOf } from './broadcastRecording.ts';
import { isForGuests } from './isForGuests.ts';
import { areWritten } from './minutes.ts';
import { linesOf, publicPartsOf } from './publicParts.ts';

/**
 * Returns the current state of a broadcast that was created by adding a recording. It begins and ends together with the
 * recording, unless the organizer ends it earlier.
 */
function withRecordingState(store: Store, broadcast: ConferenceBroadcast): ConferenceBroadcast {
  if (broadcast.endedAt) return { ...broadcast, live: false, resumable: false };
  const isRecording = stretchesOf(store, broadcast).some(({ uid, momentId }) =>
    isStillRecording(store, uid, momentId),
  );
  // The organizer can end the broadcast, or continue it on another device.
  if (isRecording) return { ...broadcast, live: true, resumable: true };
  const lengthMs = publicPartsOf(store, broadcast).reduce((sum, part) => sum + part.lengthMs, 0);
  const endedAt = timestampFromMs(timestampMs(broadcast.startedAt!) + lengthMs);
  return { ...broadcast, live: false, resumable: false, endedAt };
}

/** Adds to a broadcast whether its minutes (the summary for its audience) are written. */
function withMinutes(store: Store, broadcast: ConferenceBroadcast): ConferenceBroadcast {
  if (broadcast.hasMinutes || broadcast.live) return broadcast;
  return { ...broadcast, hasMinutes: areWritten(store, broadcast) };
}

/** Returns a broadcast with its current state, which depends on its recordings. */
function withState(store: Store, broadcast: ConferenceBroadcast): ConferenceBroadcast {
  const recording = broadcastRecordingOf(store, broadcast);
  if (!recording) return broadcast;
  const current = recording.isOnlyRecorded ? withRecordingState(store, broadcast) : broadcast;
  return withMinutes(store, current);
}

/** Returns for how many milliseconds somebody spoke in a broadcast. */
const spokenMs = (store: Store, broadcast: ConferenceBroadcast) =>
  linesOf(store, broadcast).reduce((sum, { durationMs = 0n }) => sum + Number(durationMs), 0);

/**
 * Returns the broadcast that guests get by default: the live one or, after the session, the last one in which at least
 * half as much was said as in any other. So a broadcast that was started by mistake doesn't replace the talk.
 */
function currentOf(
  store: Store,
  newestFirst: ConferenceBroadcast[],
): ConferenceBroadcast | undefined {
  const live = newestFirst.findLast((broadcast) => broadcast.live);
  if (live || newestFirst.length < 2) return live ?? newestFirst[0];
  const spoken = newestFirst
    .filter((broadcast) => !broadcastRecordingOf(store, broadcast)?.isEarlier)
    .map((broadcast) => ({ broadcast, ms: spokenMs(store, broadcast) }));
  const longestMs = Math.max(...spoken.map(({ ms }) => ms));
  return spoken.find(({ ms }) => ms >= longestMs / 2)?.broadcast ?? newestFirst[0];
}

/** Returns the broadcasts of a session, the newest first. `current` marks the broadcast that guests get by default. */
export function broadcastsOf(store: Store, uid: number, sessionId: bigint) {
  const broadcasts = store.collections.broadcasts
    .of(uid)
    .filter((broadcast) => broadcast.sessionId === sessionId)
    .map((broadcast) => withState(store, broadcast))
    .toSorted((one, other) => other.sequence - one.sequence);
  const session = store.collections.sessions.get(uid, sessionId);
  const current = currentOf(
    store,
    broadcasts.filter((broadcast) => isForGuests(store, session, broadcast)),
  );
  return broadcasts.map((broadcast) => ({
    ...broadcast,
    current: broadcast === current,
    // A second recording that runs beside the current broadcast can't be continued on another device.
    resumable: broadcast.live && broadcast !== current ? undefined : broadcast.resumable,
  }));
}

export const broadcastNotFound = () =>
  new HttpError(404, 'CONFERENCE_BROADCAST_NOT_FOUND', 'There is no such broadcast');

/**
 * Returns the broadcast with the given id, or the current broadcast if the id is 0 or missing. Throws if the id is
 * unknown.
 */
export function chosenBroadcast(
  store: Store,
  uid: number,
  sessionId: bigint,
  wantedId: bigint | string = 0n,
) {
  const broadcasts = broadcastsOf(store, uid, sessionId);
  if (!wantedId) return broadcasts.find(({ current }) => current);
  const found = broadcasts.find(({ broadcastId }) => String(broadcastId) === String(wantedId));
  if (found) return found;
  throw broadcastNotFound();
}
