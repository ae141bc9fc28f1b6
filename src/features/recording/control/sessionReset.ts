import { leaveTranscription } from '#features/realtime/transcription.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { clearClock } from '#features/recorder/clock.ts';
import { leaveFormerRecording } from '#features/recorder/current.ts';
import { beginLocalCommit, endLocalCommit } from '#features/recorder/localCommits.ts';
import { endStart, resetRunning, running } from '#features/recorder/running.ts';
import { abortFinishes } from '../finish/finishStoppedRecording.ts';
import { releaseCapture } from '../take/releaseCapture.ts';

/** The page stays open until the recording of the user who left is safe on this device. */
async function keepForOwner(stopForRecovery: () => Promise<void>): Promise<void> {
  const commit = beginLocalCommit();
  try {
    await stopForRecovery();
  } catch (failure) {
    reportUnexpectedError(failure);
  } finally {
    endLocalCommit(commit);
  }
}

/** The user is gone, in the middle of a recording perhaps: it stops, and stays here for them. */
export function resetRecorderOnSessionEnd(): void {
  const { capture } = running;
  if (capture.stopForRecovery) void keepForOwner(capture.stopForRecovery);
  leaveFormerRecording();
  endStart(new DOMException('Session ended', 'AbortError'));
  abortFinishes();
  leaveTranscription();
  releaseCapture();
  clearClock();
  resetRunning();
}
