import { attach } from '../steps/attach.ts';
import { recoverAudioPage, restoreAudioCursor } from '../device/audioPages.ts';
import { missingMs } from '../device/captureFrame.ts';
import type { ManagedRecordingContinuity } from '../managedRecording.ts';
import { liveBacklogLimitMs } from '../limits.ts';
import { openRecoverySocket } from './recoverySocket.ts';
import { refreshSnapshot } from '../snapshots.ts';
import { sendFrame } from './stopRecovery.ts';
import { waitForSnapshot } from '../steps/waiting.ts';

/**
 * Sends the last words that a lost page had stored but not sent, so that the service has heard the recording whole. If
 * it lacks more than that, the upload must fill in.
 */
export async function sendLostTail(recording: ManagedRecordingContinuity): Promise<void> {
  if (!recording.liveOnly || recording.kept.audioIncomplete) return;
  await refreshSnapshot(recording);
  await restoreAudioCursor(recording);
  const missing = missingMs(recording);
  if (missing <= 0 || missing > liveBacklogLimitMs) return;
  await attach(recording);
  await openRecoverySocket(recording);
  await waitForSnapshot(recording, () => recording.transportReady);
  for (const frame of await recoverAudioPage(recording, 0n, true))
    await sendFrame(recording, frame, recording.recoverySocket!);
}
