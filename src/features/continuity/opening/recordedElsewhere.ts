import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { isDeviceRecording } from '#transport/session/runningRecording.ts';
import { associatedRecordingId } from './associations.ts';

/** Whether a page of this device is recording the broadcast now. */
export async function isBroadcastRecorded(
  ownerId: number,
  target: ConferenceRecordingTarget,
): Promise<boolean> {
  const recordingId = associatedRecordingId(ownerId, target);
  return recordingId !== undefined && isDeviceRecording(recordingId);
}
