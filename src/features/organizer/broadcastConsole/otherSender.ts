import { associatedRecordingId } from '#features/continuity/opening/associations.ts';
import {
  type BroadcastIds,
  readStoppedBroadcasts,
} from '#features/recorderState/conference/broadcastMarkers.ts';
import { conferenceRecordingPointerBroadcastId } from '#features/recorderState/conference/recoveryPointer.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { isOpenBroadcast } from '../broadcasts/isOpenBroadcast.ts';
import {
  type OwnBroadcast,
  readOrganizerBroadcasts,
} from '#models/conferences/readOrganizerBroadcasts.ts';

/** Whether this device has opened the broadcast. Nobody else sends it. */
export function isSentByThisDevice(userId: number, broadcast: BroadcastIds): boolean {
  const { conference_id, session_id, broadcast_id } = broadcast;
  return (
    conferenceRecordingPointerBroadcastId(userId, conference_id, session_id) === broadcast_id ||
    associatedRecordingId(userId, broadcast) !== undefined ||
    // The service has not heard yet that it is over.
    readStoppedBroadcasts(userId, broadcast).some((each) => each.broadcast_id === broadcast_id)
  );
}

/** The broadcast of the session that another device has opened, and that nobody has ended. */
export async function findOtherSender(
  userId: number,
  target: ConferenceRecordingTarget,
): Promise<OwnBroadcast | undefined> {
  const broadcasts = await readOrganizerBroadcasts(target);
  const open = broadcasts.filter(({ broadcast }) => isOpenBroadcast(broadcast));
  const isOurs = ({ broadcast: { broadcast_id } }: OwnBroadcast) =>
    isSentByThisDevice(userId, { ...target, broadcast_id });
  // Beside that of this device, a colleague may record the session.
  return open.some(isOurs) ? undefined : open[0];
}
