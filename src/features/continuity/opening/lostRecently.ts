import { isStillWanted } from '#base/isStillWanted.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import type { KeptRecording } from '../device/keptRecording.ts';
import { isPausedByUser, lastCapturedAtMs } from '../lostRecording.ts';

/** Stores when `declineLostRecordings` was last called, in milliseconds since the epoch. */
const declinedAt = (userId: number) =>
  userRecord('declinedRecordings', (stored) => Number(stored) || 0, { userId });

/** Lets the next press of "Record" begin a new recording, although an interrupted recording exists. */
export const declineLostRecordings = (userId: number): void => declinedAt(userId).write(Date.now());

/** Whether the recording was interrupted so recently that a press of "Record" should continue it. */
export function wasLostRecently(userId: number, recording: KeptRecording): boolean {
  const heardAt = lastCapturedAtMs(recording);
  return (
    isStillWanted('continue', heardAt) &&
    heardAt >= declinedAt(userId).read() &&
    !isPausedByUser(recording)
  );
}
