import { recordedBroadcasts } from '#features/continuity/opening/associations.ts';
import { type ConferenceSessionIds, sameConferenceSession } from '#models/conferences/target.ts';
import { isDeviceRecording } from '#transport/session/runningRecording.ts';
import { isBroadcastOver } from '../broadcasts/forgetEndedBroadcast.ts';

/** Whether another page of this device is broadcasting a different session. */
export async function isOtherTalkOnAir(
  userId: number,
  session: ConferenceSessionIds,
): Promise<boolean> {
  for (const { recordingId, broadcast } of recordedBroadcasts(userId)) {
    if (sameConferenceSession(broadcast, session)) continue;
    if (!(await isDeviceRecording(recordingId))) continue;
    // If this request fails, the other session may still have an audience.
    if (!(await isBroadcastOver(broadcast).catch(() => false))) return true;
  }
  return false;
}
