import { heldLocks } from '#base/locks.ts';
import { storedKeys } from '#base/stored.ts';
import { ownPrefix } from './userStorage.ts';

/** Whichever page records holds a lock of this name, followed by the id of its recording. */
export const recordingLock = 'vorlane-recording-control:';

/** Whether any page on this device records that. */
export async function isDeviceRecording(recordingId: string): Promise<boolean> {
  return (await heldLocks()).some((name) => name.startsWith(recordingLock + recordingId));
}

/** Whether any page on this device records that user. */
export async function isUserRecorded(userId: number): Promise<boolean> {
  const prefix = ownPrefix('recordings', userId);
  const ids = storedKeys(prefix).map((key) => key.slice(prefix.length));
  return (await Promise.all(ids.map(isDeviceRecording))).includes(true);
}
