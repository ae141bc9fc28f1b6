import type { ConferenceRecordingTarget } from '#records/conferences/target.ts';
import { recordingLock } from '#transport/session/runningRecording.ts';
import { associatedRecordingId } from './associations.ts';

/** Whether a page of this device is recording the broadcast at the moment. */
export async function isBroadcastRecorded(
  ownerId: number,
  target: ConferenceRecordingTarget,
): Promise<boolean> {
  const recordingId = associatedRecordingId(ownerId, target);
  if (!recordingId) return false;
  const locks = await navigator.locks?.query();
  return locks?.held?.some(({ name }) => name === recordingLock + recordingId) ?? false;
}
