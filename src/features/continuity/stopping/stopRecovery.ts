import { singleFlight } from '#base/singleFlight.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { hasEnded } from '../lostRecording.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { refreshSnapshot } from '../snapshots.ts';
import { requestControl } from '../steps/controls.ts';
import { seal } from '../steps/seal.ts';
import { sendMissingAudio } from './sendStoredAudio.ts';
import { connectForStop } from './stopConnection.ts';

/**
 * Finishes a stop: requests it, sends the missing audio, and reports where the audio ends. After a long interruption,
 * each call sends only a part of the audio, so callers repeat it until the recording has ended.
 */
export const recoverStop = singleFlight<Parameters<typeof recover>, void>(
  recover,
  (managed) => managed,
);

async function recover(managed: ManagedRecording, recorderSocket?: WebSocket): Promise<void> {
  const snapshot = await refreshSnapshot(managed);
  const isDone = hasEnded(snapshot) || snapshot.stopReceipt !== undefined;
  if (isDone || !managed.stopping || managed.kept.stopRecoveryHandOff) return;
  const stop = await requestControl(managed, RecordingControlAction.STOP);
  if (managed.liveOnly && !managed.kept.audioIncomplete) return seal(managed, stop);

  const socket = await connectForStop(managed, recorderSocket);
  if (!socket) return;
  // The upload supplies the missing audio of a live-only recording, so the socket only reports that some is missing.
  const isSent = managed.liveOnly || (await sendMissingAudio(managed, socket));
  if (isSent) await seal(managed, stop, socket);
}
