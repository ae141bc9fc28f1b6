import { leaveTranscription } from '#features/realtime/transcription.ts';
import { leaveFormerRecording } from '#features/recorderState/currentTake.ts';
import { beginLocalCommit, endLocalCommit } from '#features/recorderState/localCommits.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { abortFinishes } from '../finish/finishStoppedRecording.ts';
import { runningTake } from '../take/take.ts';

/** The page stays open until the recording of the user who left is safe on this device. */
async function keepUntilSafe(keepForOwner: () => Promise<void>): Promise<void> {
  const commit = beginLocalCommit();
  try {
    await keepForOwner();
  } catch (failure) {
    reportUnexpectedError(failure);
  } finally {
    endLocalCommit(commit);
  }
}

/** The user is gone, in the middle of a recording perhaps: it stops, and stays here for them. */
export function resetRecorderOnSessionEnd(): void {
  const take = runningTake();
  if (take?.preserveOnSignOut) void keepUntilSafe(take.preserveOnSignOut);
  leaveFormerRecording();
  take?.leave();
  abortFinishes();
  leaveTranscription();
  take?.release();
  take?.clock.end();
  take?.enter('ended');
}
