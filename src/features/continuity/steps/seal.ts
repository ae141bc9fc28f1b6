import { create } from '#schema/runtime.ts';
import {
  type RecordingControl,
  RecordingControlAction as Action,
  RecordingControlPhase as Phase,
  RecordingControlSchema,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import { TranscribeMessageType } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { encodeRealtimeMessage } from '../messages.ts';
import { managedRecordingApi } from '../api.ts';
import { dropPendingControl, requestControl, setPendingControl } from './controls.ts';
import type { ManagedRecordingContinuity } from '../managedRecording.ts';
import { recordingAnswerWaitMs } from '../limits.ts';
import { sendRecordingControl } from './sendRecordingControl.ts';
import { receiveSnapshot } from '../snapshots.ts';
import { waitForSnapshot } from './waiting.ts';

/** Waits until the service holds all that was captured. */
export async function waitUntilDurable(recording: ManagedRecordingContinuity): Promise<void> {
  await recording.queue.flush();
  await waitForSnapshot(
    recording,
    ({ watermarks }) => {
      const { cursor } = recording;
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

/** Tells the service that nothing more was captured for a pause or a stop. */
export async function seal(
  recording: ManagedRecordingContinuity,
  control: RecordingControl,
  socket?: WebSocket,
): Promise<void> {
  const isStop = control.action === Action.STOP;
  const isIncomplete = isStop && recording.kept.audioIncomplete;
  try {
    await recording.queue.flush();
    if (!isStop && recording.stopping) return;
    if (!recording.liveOnly) await waitUntilDurable(recording);
  } catch (failure) {
    // What is missing by now does not come any more, and the uploaded recording fills in.
    if (!isIncomplete) throw failure;
  }
  recording.assertActive();

  const { id, signal, generation, cursor } = recording;
  const phase = Phase.CAPTURE_SEALED;
  const { operationId } = control;
  const known = await managedRecordingApi.getRealtimeRecording(id, { operationId, phase }, signal);
  recording.assertActive();
  if (known.operation) {
    if (known.snapshot) receiveSnapshot(recording, known.snapshot);
    return dropPendingControl(recording, { operationId, phase });
  }
  const sealed = create(RecordingControlSchema, {
    ...control,
    phase,
    generation,
    boundary: cursor,
  });
  setPendingControl(recording, sealed);
  if (isIncomplete) await sealIncomplete(recording, sealed, socket);
  else await sendSeal(recording, sealed);
  dropPendingControl(recording, sealed);
}

/** Ends a stop whose last audio does not get through. From the boundary the service learns what it lacks. */
export async function sealWithoutAudio(recording: ManagedRecordingContinuity): Promise<void> {
  const stop = await requestControl(recording, Action.STOP);
  const { generation, cursor: boundary } = recording;
  const phase = Phase.CAPTURE_SEALED;
  const sealed = create(RecordingControlSchema, { ...stop, phase, generation, boundary });
  await sendSeal(recording, sealed);
  dropPendingControl(recording, sealed);
}

async function sendSeal(
  recording: ManagedRecordingContinuity,
  control: RecordingControl,
): Promise<void> {
  const { kept, signal } = recording;
  const request = { control, captureToken: kept.token };
  const { snapshot } = await sendRecordingControl(request, signal);
  recording.assertActive();
  if (!snapshot) throw new Error('Recording seal receipt is missing');
  receiveSnapshot(recording, snapshot);
}

/** The number of the next message that is no audio. */
export function nextControlSequence(recording: ManagedRecordingContinuity): bigint {
  recording.keep({ transportSequence: recording.kept.transportSequence + 1n });
  return recording.kept.transportSequence;
}

/** Only the connection for audio can say that some of it is missing. */
async function sealIncomplete(
  recording: ManagedRecordingContinuity,
  recordingControl: RecordingControl,
  socket?: WebSocket,
): Promise<void> {
  if (socket?.readyState !== WebSocket.OPEN)
    throw new Error('Recording seal needs its audio recovery connection');
  socket.send(
    encodeRealtimeMessage({
      type: TranscribeMessageType.STOP,
      sessionId: recording.id,
      sequence: nextControlSequence(recording),
      recordingControl,
      recordingAudioIncomplete: true,
    }),
  );
  await waitForSnapshot(
    recording,
    ({ stopReceipt, watermarks }) =>
      stopReceipt?.operationId === recordingControl.operationId &&
      watermarks?.fullRecordingRecoveryRequired === true,
  );
}
