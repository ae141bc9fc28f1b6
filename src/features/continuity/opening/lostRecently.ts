import { userRecord } from '#transport/session/userStorage.ts';
import type { ManagedRecordingContinuity } from '../continuity.ts';
import { isPausedByUser } from './recordingCheck.ts';

/** In milliseconds. Who records after a longer break begins something new. */
const longestBreak = 10 * 60_000;

/** When the user last declined to go on with what this device had lost, in milliseconds since the epoch. */
const declinedAt = (userId: number) =>
  userRecord('declinedRecordings', (stored) => Number(stored) || 0, { userId });

/** The next recording is a new one. What was lost stays here, and can still be continued or finished. */
export const declineLostRecordings = (userId: number): void => declinedAt(userId).write(Date.now());

/** Whether a recording ran until a moment ago, so that whoever presses "Record" now means the same. */
export function wasLostRecently(userId: number, recording: ManagedRecordingContinuity): boolean {
  const { lastHeardAt } = recording;
  const isRecent = Date.now() - lastHeardAt <= longestBreak;
  return isRecent && lastHeardAt > declinedAt(userId).read() && !isPausedByUser(recording);
}
