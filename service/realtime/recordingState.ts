import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  type RecordingAudioInput,
  type RecordingAudioSegment,
  RecordingWatermarksSchema,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { RealtimeRecordingContext } from '#schema/vorlane/recording/v1/context_pb.ts';
import {
  type RecordingControl,
  RecordingControlAction as Action,
  RecordingControlPhase as Phase,
  type RecordingOperation,
  RecordingOperationDisposition as Disposition,
  RecordingOperationSchema,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  type RealtimeRecordingSnapshot as Snapshot,
  RealtimeRecordingSnapshotSchema,
  RecordingState as State,
  RecordingStopReceiptSchema,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { required } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';

/** What a control asks for can only begin in these states. */
const beginsIn: Partial<Record<Action, State[]>> = {
  [Action.PAUSE]: [State.ACTIVE],
  [Action.RESUME]: [State.PAUSED],
  [Action.ROLLOVER]: [State.ACTIVE],
  [Action.SKIP_TO_LIVE]: [State.ACTIVE],
  [Action.STOP]: [State.ACTIVE, State.PAUSING, State.PAUSED],
  [Action.CANCEL]: [State.ACTIVE, State.PAUSING, State.PAUSED],
};

/** The states that last until the device has sent its last audio. */
const waitsForSeal: Partial<Record<Action, State>> = {
  [Action.PAUSE]: State.PAUSING,
  [Action.STOP]: State.STOPPING,
};

const changed = (snapshot: Snapshot, changes: Partial<Snapshot>): Snapshot => ({
  ...snapshot,
  ...changes,
  stateRevision: snapshot.stateRevision + 1n,
  updatedAt: timestampNow(),
});

/** Capture goes on in a new stretch of audio, of which nothing has arrived yet. */
function inSegment(audioSegment: RecordingAudioSegment, fullRecordingRecoveryRequired = false) {
  const { segmentId, mediaStartMs: mediaEndMs } = audioSegment;
  const start = { segmentId, mediaEndMs };
  const watermarks = create(RecordingWatermarksSchema, {
    durableAudio: start,
    confirmedAudio: start,
    fullRecordingRecoveryRequired,
  });
  return { audioSegment, watermarks, captureReady: true };
}

/** A recording that has just begun on the device that asks for it. */
export const firstSnapshot = (context: RealtimeRecordingContext) =>
  create(RealtimeRecordingSnapshotSchema, {
    ...inSegment(context.audioSegment!),
    recording: context.recording,
    state: State.ACTIVE,
    stateRevision: 1n,
    generation: 1n,
    updatedAt: timestampNow(),
    durableRecoveryEnabled: context.requireDurableRecovery,
    liveTranscriptionOnlyEnabled: context.liveTranscriptionOnly,
    captureRolloverEnabled: true,
  });

export const hasEnded = ({ state }: Snapshot) =>
  state === State.STOPPED || state === State.CANCELLED;

const conflict = () =>
  new Refusal(409, 'RECORDING_STATE_CONFLICT', 'The recording is in another state by now');

/** Whether the audio follows what was heard before; who transcribes live only may leave some out. */
export function isNextAudio(snapshot: Snapshot, { generation, cursor }: RecordingAudioInput) {
  const { captureReady, liveTranscriptionOnlyEnabled: mayLeaveOut } = snapshot;
  const { segmentId, sequence } = snapshot.watermarks!.durableAudio!;
  if (!captureReady || generation !== snapshot.generation) return false;
  if (cursor!.segmentId !== segmentId || cursor!.sequence <= sequence) return false;
  return mayLeaveOut || cursor!.sequence === sequence + 1n;
}

/** Another device captures from now on, or the same one after a lost connection. */
export function takenOver(snapshot: Snapshot, expectedStateRevision: bigint) {
  if (hasEnded(snapshot) || snapshot.stateRevision !== expectedStateRevision) throw conflict();
  return changed(snapshot, { generation: snapshot.generation + 1n });
}

const receipt = (
  { operationId, phase }: RecordingControl,
  stateRevision: bigint,
  disposition = Disposition.ACCEPTED,
) => create(RecordingOperationSchema, { operationId, phase, disposition, stateRevision });

/** The recording after a control, with the receipt for it. What comes again or too late changes nothing. */
export function carryOut(
  snapshot: Snapshot,
  control: RecordingControl,
): { snapshot: Snapshot; operation: RecordingOperation } {
  const { stateRevision, pendingControl, lastOperation: last } = snapshot;
  if (last?.operationId === control.operationId && last.phase === control.phase) {
    return { snapshot, operation: last };
  }
  const isSeal = control.phase === Phase.CAPTURE_SEALED;
  if (isSeal && pendingControl?.operationId !== control.operationId) {
    return { snapshot, operation: receipt(control, stateRevision, Disposition.SUPERSEDED) };
  }
  const operation = receipt(control, stateRevision + 1n);
  const changes = isSeal ? sealed(snapshot, control) : begun(snapshot, control);
  return { snapshot: changed(snapshot, { ...changes, lastOperation: operation }), operation };
}

function begun(snapshot: Snapshot, control: RecordingControl): Partial<Snapshot> {
  const { action, nextAudioSegment, pauseReason } = control;
  const isCurrent =
    control.expectedStateRevision === snapshot.stateRevision &&
    control.generation === snapshot.generation;
  if (!isCurrent || !beginsIn[action]?.includes(snapshot.state)) throw conflict();
  if (action === Action.CANCEL) {
    return { state: State.CANCELLED, captureReady: false, pendingControl: undefined };
  }
  const state = waitsForSeal[action];
  if (state) return { state, pendingControl: control, pauseReason };
  if (!nextAudioSegment) {
    throw new Refusal(400, 'RECORDING_SEGMENT_REQUIRED', 'It does not say where capture goes on');
  }
  // Who skips leaves audio out.
  const { fullRecordingRecoveryRequired: isIncomplete = false } = snapshot.watermarks ?? {};
  return {
    ...inSegment(nextAudioSegment, isIncomplete || action === Action.SKIP_TO_LIVE),
    state: State.ACTIVE,
    captureBoundary: undefined,
    pauseReason,
  };
}

function sealed(snapshot: Snapshot, control: RecordingControl): Partial<Snapshot> {
  const { recording, stateRevision, generation, watermarks } = snapshot;
  const { action, operationId } = control;
  const boundary = required(control.boundary, 'boundary');
  const stopped = { captureBoundary: boundary, captureReady: false, pendingControl: undefined };
  if (action === Action.PAUSE) return { ...stopped, state: State.PAUSED };
  const stopReceipt = create(RecordingStopReceiptSchema, {
    recording,
    operationId,
    stateRevision: stateRevision + 1n,
    generation,
    boundary,
    fullRecordingRecoveryRequired: watermarks?.fullRecordingRecoveryRequired,
  });
  return { ...stopped, state: State.STOPPED, stopReceipt };
}
