import { recoverAudioPage } from '../device/audioPages.ts';
import { missingMs } from '../device/captureFrame.ts';
import { liveBacklogLimitMs } from '../limits.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { refreshSnapshot } from '../snapshots.ts';
import { attach } from '../steps/attach.ts';
import { waitForSnapshot } from '../steps/waiting.ts';
import { openRecoverySocket } from './recoverySocket.ts';
import { sendStoredFrame } from './sendStoredAudio.ts';

/**
 * Sends the last stored frames of a lost page to the service. If too much is missing, the upload supplies it instead.
 */
export async function sendLostTail(managed: ManagedRecording): Promise<void> {
  if (!managed.liveOnly || managed.kept.audioIncomplete) return;
  await refreshSnapshot(managed);
  await managed.sound.restorePosition();
  const missing = missingMs(managed);
  if (missing <= 0 || missing > liveBacklogLimitMs) return;
  await attach(managed);
  await openRecoverySocket(managed);
  await waitForSnapshot(managed, () => managed.transportReady);
  for (const frame of await recoverAudioPage(managed, 0n, true))
    await sendStoredFrame(managed, frame, managed.recoverySocket!);
}
