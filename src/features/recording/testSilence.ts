/*
 * Asks the service to pause the current managed recording and gives silence as the reason, without
 * any real silence.
 */
import { randomUuid } from '#base/random.ts';
import { managedRecordingApi } from '#features/continuity/api.ts';
import { managedRecording } from '#features/realtime/transcription.ts';
import { create } from '#schema/runtime.ts';
import {
  RecordingControlAction,
  RecordingControlPhase,
  RecordingControlSchema,
  RecordingPauseReason,
} from '#schema/vorlane/recording/v1/control_pb.ts';

/** The service pauses the recording, as after two minutes in which nobody speaks. */
export async function pauseForSilence(): Promise<void> {
  // A managed recording with a snapshot must exist, otherwise this throws.
  const { id, generation, snapshot, kept } = managedRecording()!;
  // The request carries the revision and generation known at this moment, and each call has its
  // own operation id.
  const control = create(RecordingControlSchema, {
    recording: { recordingId: id },
    operationId: randomUuid(),
    expectedStateRevision: snapshot!.stateRevision,
    generation,
    action: RecordingControlAction.PAUSE,
    phase: RecordingControlPhase.REQUEST,
    pauseReason: RecordingPauseReason.SILENCE,
  });
  await managedRecordingApi.controlRealtimeRecording({ control, captureToken: kept.token });
}
