import { isStillWanted } from '#base/isStillWanted.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { isPausedByUser } from './recordingCheck.ts';

/** When the user last declined to go on with what this device had lost, in milliseconds since the epoch. */
const declinedAt = (userId: number) =>
  userRecord('declinedRecordings', (stored) => Number(stored) || 0, { userId });

/** The next recording is a new one. What was lost stays here, and can still be continued or finished. */
export const declineLostRecordings = (userId: number): void => declinedAt(userId).write(Date.now());

/** Since the epoch. The record may be some seconds old, and the last frame tells more. */
export const lastHeardAtMs = ({ kept, capturedUntilMs }: ManagedRecording): number =>
  Math.max(kept.recordedAt ?? 0, kept.startedAt + capturedUntilMs);

/** Whether a recording ran until a moment ago, so that whoever presses "Record" now means the same. */
export function wasLostRecently(userId: number, managed: ManagedRecording): boolean {
  const heardAt = lastHeardAtMs(managed);
  return (
    isStillWanted('goOn', heardAt) &&
    heardAt >= declinedAt(userId).read() &&
    !isPausedByUser(managed)
  );
}
