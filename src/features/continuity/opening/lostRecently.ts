import { isStillWanted } from '#base/isStillWanted.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { isPausedByUser } from './recordingCheck.ts';

/** Stores when `declineLostRecordings` was last called, in milliseconds since the epoch. */
const declinedAt = (userId: number) =>
  userRecord('declinedRecordings', (stored) => Number(stored) || 0, { userId });

/** Lets the next press of "Record" begin a new recording, although an interrupted recording exists. */
export const declineLostRecordings = (userId: number): void => declinedAt(userId).write(Date.now());

/** Returns when the recording last captured sound, in milliseconds since the epoch. */
export const lastCapturedAtMs = ({ kept, capturedUntilMs }: ManagedRecording): number =>
  Math.max(kept.recordedAt ?? 0, kept.startedAt + capturedUntilMs);

/** Whether the recording was interrupted so recently that a press of "Record" should continue it. */
export function wasLostRecently(userId: number, managed: ManagedRecording): boolean {
  const heardAt = lastCapturedAtMs(managed);
  return (
    isStillWanted('goOn', heardAt) &&
    heardAt >= declinedAt(userId).read() &&
    !isPausedByUser(managed)
  );
}
