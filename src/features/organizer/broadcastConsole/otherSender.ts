import { associatedRecordingId } from '#features/continuity/opening/associations.ts';
import {
  type BroadcastIds,
  readStoppedBroadcasts,
} from '#features/recorderState/conference/broadcastMarkers.ts';
import { conferenceRecordingPointerBroadcastId } from '#features/recorderState/conference/recoveryPointer.ts';
import {
  type OwnBroadcast,
  readOrganizerBroadcasts,
} from '#models/conferences/readOrganizerBroadcasts.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { isOpenBroadcast } from '../broadcasts/isOpenBroadcast.ts';

/** Whether this device has opened the broadcast. */
export function isSentByThisDevice(userId: number, broadcast: BroadcastIds): boolean {
  const { conference_id, session_id, broadcast_id } = broadcast;
  return (
    conferenceRecordingPointerBroadcastId(userId, conference_id, session_id) === broadcast_id ||
    associatedRecordingId(userId, broadcast) !== undefined ||
    // The broadcast has ended on this device, but the service hasn't confirmed the end yet.
    readStoppedBroadcasts(userId, broadcast).some((each) => each.broadcast_id === broadcast_id)
  );
}

/** Returns the open broadcast of the session that another device sends, if there is one. */
export async function findOtherSender(
  userId: number,
  target: ConferenceRecordingTarget,
): Promise<OwnBroadcast | undefined> {
  const broadcasts = await readOrganizerBroadcasts(target);
  const open = broadcasts.filter(({ broadcast }) => isOpenBroadcast(broadcast));
  const isOurs = ({ broadcast: { broadcast_id } }: OwnBroadcast) =>
    isSentByThisDevice(userId, { ...target, broadcast_id });
  // If this device has an open broadcast itself, there is nothing to take over.
  return open.some(isOurs) ? undefined : open[0];
}
