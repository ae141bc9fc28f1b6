import { endTranscriptionOnSignOut } from '#features/realtime/transcription.ts';
import { setCurrentTake } from '#features/recorderState/currentTake.ts';
import { beginLocalCommit, endLocalCommit } from '#features/recorderState/localCommits.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { abortFinishes } from '../finish/finishStoppedRecording.ts';
import { runningTake } from '../take/take.ts';

/**
 * Stores the recording of a user who has signed out. Until this is done, the browser asks before it closes the page.
 */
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

/** Stops the recording when the user signs out, and keeps it on this device until they come back. */
export function resetRecorderOnSessionEnd(): void {
  const take = runningTake();
  if (take?.preserveOnSignOut) void keepUntilSafe(take.preserveOnSignOut);
  setCurrentTake();
  take?.cancelAfterSignOut();
  abortFinishes();
  endTranscriptionOnSignOut();
  take?.closeInputs();
  take?.clock.end();
  take?.enter('ended');
}
