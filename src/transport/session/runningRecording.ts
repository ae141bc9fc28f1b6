import { heldLocks } from '#base/locks.ts';
import { storedKeys } from '#base/stored.ts';
import { ownPrefix } from './userStorage.ts';

/**
 * The beginning of a lock's name. A page that records holds this lock, and the name ends with the id of the recording.
 */
export const recordingLock = 'vorlane-recording-control:';

/** Whether any page on this device is making the given recording. */
export async function isDeviceRecording(recordingId: string): Promise<boolean> {
  return (await heldLocks()).some((name) => name.startsWith(recordingLock + recordingId));
}

/** Whether any page on this device is making a recording of the given user. */
export async function isUserRecorded(userId: number): Promise<boolean> {
  const prefix = ownPrefix('recordings', userId);
  const ids = storedKeys(prefix).map((key) => key.slice(prefix.length));
  return (await Promise.all(ids.map(isDeviceRecording))).includes(true);
}
