import { associatedRecordingId } from '#features/continuity/opening/associations.ts';
import { conferenceRecordingPointerBroadcastId } from '#features/recorder/conference/recoveryPointer.ts';
import type { ConferenceBroadcastRecord } from '#records/conferences/broadcast.ts';
import type { ConferenceRecordingTarget } from '#records/conferences/target.ts';
import { readOwnBroadcasts } from '../broadcasts/readOwnBroadcasts.ts';

/**
 * The broadcast that another device sends of the session right now. What this device has begun is its own to go on with,
 * while two that send the same one would push each other out.
 */
export async function findOtherSender(
  userId: number,
  target: ConferenceRecordingTarget,
): Promise<ConferenceBroadcastRecord | undefined> {
  const { conference_id, session_id } = target;
  const broadcasts = await readOwnBroadcasts(target);
  const live = broadcasts.find(({ broadcast }) => broadcast.live)?.broadcast;
  if (!live) return undefined;
  const { broadcast_id } = live;
  const isOurs =
    conferenceRecordingPointerBroadcastId(userId, conference_id, session_id) === broadcast_id ||
    associatedRecordingId(userId, { ...target, broadcast_id }) !== undefined;
  return isOurs ? undefined : live;
}
