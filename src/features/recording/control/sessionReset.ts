import { leaveTranscription } from '#features/realtime/transcription.ts';
import { leaveFormerRecording } from '#features/recorderState/currentTake.ts';
import { beginLocalCommit, endLocalCommit } from '#features/recorderState/localCommits.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { abortFinishes } from '../finish/finishStoppedRecording.ts';
import { runningTake } from '../take/take.ts';

const isHeard = () => useRecorderStore.getState().phase === 'recording';

let recorded: Promise<void> | undefined;

/** Settles at the end of the recording, or when it pauses; nothing while nobody is heard. */
export function untilRecorded(): Promise<void> | undefined {
  if (!isHeard()) return undefined;
  return (recorded ??= new Promise((resolve) => {
    const forget = useRecorderStore.subscribe(() => {
      if (isHeard()) return;
      forget();
      recorded = undefined;
      resolve();
    });
  }));
}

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
