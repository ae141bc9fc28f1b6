import { create } from '#schema/runtime.ts';
import type { RecordingAudioCursor } from '#schema/vorlane/recording/v1/audio_pb.ts';
import {
  type RecordingControl,
  RecordingControlAction as Action,
  RecordingControlPhase as Phase,
  RecordingControlSchema,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import { TranscribeMessageType } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { managedRecordingApi } from '../api.ts';
import { recordingAnswerWaitMs } from '../limits.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { encodeRealtimeMessage } from '../messages.ts';
import { receiveSnapshot } from '../snapshots.ts';
import { requestControl } from './controls.ts';
import { dropPendingControl, setPendingControl } from './pendingControl.ts';
import { sendRecordingControl } from './sendRecordingControl.ts';
import { waitForSnapshot } from './waiting.ts';

/** Waits until the service has stored all captured audio. */
export async function waitUntilDurable(managed: ManagedRecording): Promise<void> {
  await managed.sound.flush();
  await waitForSnapshot(
    managed,
    ({ watermarks }) => {
      const { cursor } = managed;
      const durable = watermarks?.durableAudio;
      return (
        durable?.segmentId === cursor.segmentId &&
        durable.sequence === cursor.sequence &&
        durable.mediaEndMs === cursor.mediaEndMs
      );
    },
    recordingAnswerWaitMs,
    'audio',
  );
}

/** Completes a pause or a stop: reports to the service where the captured audio ends. */
export async function seal(
  managed: ManagedRecording,
  control: RecordingControl,
  socket?: WebSocket,
): Promise<void> {
  const isStop = control.action === Action.STOP;
  const lacksAudio = isStop && managed.kept.audioIncomplete;
  try {
    await managed.sound.flush();
    // The seal of the stop replaces the seal of an earlier pause.
    if (!isStop && managed.stopping) return;
    if (!managed.liveOnly) await waitUntilDurable(managed);
  } catch (failure) {
    // Ignore missing audio of an incomplete recording, because the uploaded recording replaces it.
    if (!lacksAudio) throw failure;
  }
  managed.assertActive();

  const sealed = sealOf(managed, control);
  if (!(await wasReceived(managed, sealed))) {
    setPendingControl(managed, sealed);
    if (lacksAudio) await sealIncomplete(managed, sealed, socket);
    else await sendSeal(managed, sealed);
  }
  dropPendingControl(managed, sealed);
}

/**
 * Completes a stop without the last audio. Reports where the recording ends, so that the service knows what is missing.
 */
export async function sealWithoutAudio(managed: ManagedRecording): Promise<void> {
  const sealed = sealOf(managed, await requestControl(managed, Action.STOP));
  await sendSeal(managed, sealed);
  dropPendingControl(managed, sealed);
}

/** Returns the control that completes a pause at the last captured frame, or a stop at the end of the recording. */
const sealOf = (managed: ManagedRecording, control: RecordingControl): RecordingControl =>
  create(RecordingControlSchema, {
    ...control,
    phase: Phase.CAPTURE_SEALED,
    generation: managed.generation,
    boundary: control.action === Action.STOP ? endOfRecording(managed) : managed.cursor,
  });

/** Returns where the recording ends. If live audio is missing, this is the end of the file, not of the last frame. */
function endOfRecording({ cursor, kept }: ManagedRecording): RecordingAudioCursor {
  const fileEndMs = kept.audioIncomplete ? Math.floor(kept.recordedMs ?? 0) : 0;
  return { ...cursor, mediaEndMs: BigInt(Math.max(Number(cursor.mediaEndMs), fileEndMs)) };
}

/** Asks the service whether it has received the seal before, because the response may have been lost. */
async function wasReceived(
  managed: ManagedRecording,
  { operationId, phase }: RecordingControl,
): Promise<boolean> {
  const { id, signal } = managed;
  const { operation, snapshot } = await managedRecordingApi.getRealtimeRecording(
    id,
    { operationId, phase },
    signal,
  );
  managed.assertActive();
  if (operation && snapshot) receiveSnapshot(managed, snapshot);
  return operation !== undefined;
}

async function sendSeal(managed: ManagedRecording, control: RecordingControl): Promise<void> {
  const { kept, signal } = managed;
  const request = { control, captureToken: kept.token };
  const { snapshot } = await sendRecordingControl(request, signal);
  managed.assertActive();
  if (!snapshot) throw new Error('Recording seal receipt is missing');
  receiveSnapshot(managed, snapshot);
}

/** Returns the number for the next message that contains no audio. */
export function nextControlSequence(managed: ManagedRecording): bigint {
  managed.keep({ transportSequence: managed.kept.transportSequence + 1n });
  return managed.kept.transportSequence;
}

/**
 * Ends a stopped recording although some of its audio is missing. Throws if the audio connection isn't open, because
 * only a message on that connection can report the missing audio.
 */
async function sealIncomplete(
  managed: ManagedRecording,
  recordingControl: RecordingControl,
  socket?: WebSocket,
): Promise<void> {
  if (socket?.readyState !== WebSocket.OPEN)
    throw new Error('Recording seal needs its audio recovery connection');
  socket.send(
    encodeRealtimeMessage({
      type: TranscribeMessageType.STOP,
      sessionId: managed.id,
      sequence: nextControlSequence(managed),
      recordingControl,
      recordingAudioIncomplete: true,
    }),
  );
  await waitForSnapshot(
    managed,
    ({ stopReceipt, watermarks }) =>
      stopReceipt?.operationId === recordingControl.operationId &&
      watermarks?.fullRecordingRecoveryRequired === true,
  );
}
