import { heldLocks } from '#base/locks.ts';

/**
 * The beginning of a lock's name. A page that records holds this lock, and the name ends with the id of the recording.
 */
export const recordingLock = 'vorlane-recording-control:';

/** Whether any page on this device is making the given recording. */
export async function isDeviceRecording(recordingId: string): Promise<boolean> {
  return (await heldLocks()).some((name) => name.startsWith(recordingLock + recordingId));
}
