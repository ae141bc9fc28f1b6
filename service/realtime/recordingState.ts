import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  type RecordingAudioCursor,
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
  RecordingPauseReason,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  type RealtimeRecordingSnapshot as Snapshot,
  RealtimeRecordingSnapshotSchema,
  RecordingResumeMode as ResumeMode,
  type RecordingSilencePolicy,
  RecordingState as State,
  RecordingStopReceiptSchema,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { HttpError } from '../core/httpError.ts';
import { required } from '../core/messages.ts';

/*
 * The device that records changes the state of its recording with controls, such as a pause. The service carries out
 * most of them at once. After a pause or stop, it waits for a second control, the seal, which contains the boundary: the
 * position where the device's audio ends. Each page that takes over a recording gets a new generation, and the service
 * ignores earlier pages. The watermarks say how much of the audio has arrived.
 */

/** The states in which each action is allowed. */
const allowedIn: Partial<Record<Action, State[]>> = {
  [Action.PAUSE]: [State.ACTIVE],
  [Action.RESUME]: [State.PAUSED],
  [Action.ROLLOVER]: [State.ACTIVE],
  [Action.SKIP_TO_LIVE]: [State.ACTIVE],
  [Action.STOP]: [State.ACTIVE, State.PAUSING, State.PAUSED],
  [Action.CANCEL]: [State.ACTIVE, State.PAUSING, State.PAUSED],
};

/** For each action, the state of the recording until its device has sent the last audio. */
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

/** Returns the state of a recording at the beginning of a new segment of audio. */
function atSegmentStart(
  audioSegment: RecordingAudioSegment,
  fullRecordingRecoveryRequired = false,
) {
  const { segmentId, mediaStartMs: mediaEndMs } = audioSegment;
  const start = { segmentId, mediaEndMs };
  const watermarks = create(RecordingWatermarksSchema, {
    durableAudio: start,
    confirmedAudio: start,
    fullRecordingRecoveryRequired,
  });
  return { audioSegment, watermarks, captureReady: true };
}

/** Returns the state of a recording that has just begun. */
export const firstSnapshot = (
  context: RealtimeRecordingContext,
  silencePolicy?: RecordingSilencePolicy,
) =>
  create(RealtimeRecordingSnapshotSchema, {
    ...atSegmentStart(context.audioSegment!),
    recording: context.recording,
    state: State.ACTIVE,
    stateRevision: 1n,
    generation: 1n,
    updatedAt: timestampNow(),
    durableRecoveryEnabled: context.requireDurableRecovery,
    liveTranscriptionOnlyEnabled: context.liveTranscriptionOnly,
    captureRolloverEnabled: true,
    silencePolicy,
  });

export const hasEnded = ({ state }: Snapshot) =>
  state === State.STOPPED || state === State.CANCELLED;

/**
 * Whether the device has stopped sending heartbeats before the end of the recording, because it was closed or has lost
 * its network.
 */
export function isDeviceLost(snapshot: Snapshot, now = Date.now()): boolean {
  const expiresAt = snapshot.capturePresence?.expiresAt;
  return !hasEnded(snapshot) && expiresAt !== undefined && timestampMs(expiresAt) < now;
}

/**
 * Whether the device has disappeared during the recording. During a pause, missing heartbeats are normal, because the
 * device may sleep.
 */
export const isAbandoned = (snapshot: Snapshot, now?: number): boolean =>
  snapshot.state !== State.PAUSED && isDeviceLost(snapshot, now);

const forgottenAfterMs = 7 * 24 * 60 * 60_000;

/** Whether the device has sent nothing for so long that it will hardly continue. */
export const isForgotten = ({ updatedAt, capturePresence }: Snapshot): boolean =>
  [updatedAt, capturePresence?.lastHeartbeatAt].every(
    (sign) => !sign || timestampMs(sign) < Date.now() - forgottenAfterMs,
  );

const conflict = () =>
  new HttpError(409, 'RECORDING_STATE_CONFLICT', 'The recording is in another state now');

/** Whether the audio belongs to the current segment and has not arrived yet. */
export function isNewAudio(snapshot: Snapshot, { generation, cursor }: RecordingAudioInput) {
  const { segmentId, sequence } = snapshot.watermarks!.durableAudio!;
  return (
    snapshot.captureReady &&
    generation === snapshot.generation &&
    cursor!.segmentId === segmentId &&
    cursor!.sequence > sequence
  );
}

/** Whether all audio up to the given position has arrived. */
export function hasArrived(
  { watermarks }: Snapshot,
  { segmentId, sequence }: RecordingAudioCursor,
) {
  const { durableAudio } = watermarks!;
  return durableAudio!.segmentId === segmentId && durableAudio!.sequence >= sequence;
}

/**
 * Returns the state after a page has taken over the recording. Throws if the recording has changed since the page read
 * its state.
 */
export function takenOver(snapshot: Snapshot, expectedStateRevision: bigint) {
  if (hasEnded(snapshot) || snapshot.stateRevision !== expectedStateRevision) throw conflict();
  return changed(snapshot, { generation: snapshot.generation + 1n });
}

const receipt = (
  { operationId, phase }: RecordingControl,
  stateRevision: bigint,
  disposition = Disposition.ACCEPTED,
) => create(RecordingOperationSchema, { operationId, phase, disposition, stateRevision });

/** Returns the state of a recording after a control, with a receipt for the control. */
export function applyControl(
  snapshot: Snapshot,
  control: RecordingControl,
): { snapshot: Snapshot; operation: RecordingOperation } {
  const { stateRevision, pendingControl } = snapshot;
  const isSeal = control.phase === Phase.CAPTURE_SEALED;
  if (isSeal && pendingControl?.operationId !== control.operationId) {
    return { snapshot, operation: receipt(control, stateRevision, Disposition.SUPERSEDED) };
  }
  const operation = receipt(control, stateRevision + 1n);
  const changes = isSeal ? afterSeal(snapshot, control) : afterRequest(snapshot, control);
  return { snapshot: changed(snapshot, { ...changes, lastOperation: operation }), operation };
}

/** Returns who resumes a paused recording: the user or, after a lost connection, the device itself. */
const resumeModeAfter = (reason: RecordingPauseReason) =>
  reason === RecordingPauseReason.USER || reason === RecordingPauseReason.SILENCE
    ? ResumeMode.USER_CONFIRMATION
    : ResumeMode.UNSPECIFIED;

/** Set when some audio has never arrived, so that the uploaded recording is needed. */
export const needsUpload = { fullRecordingRecoveryRequired: true };

/** Returns the state of a recording whose device will not come back. */
export const givenUp = (snapshot: Snapshot): Snapshot =>
  changed(snapshot, {
    state: State.STOPPED,
    captureReady: false,
    pendingControl: undefined,
    watermarks: { ...snapshot.watermarks!, ...needsUpload },
  });

function afterRequest(snapshot: Snapshot, control: RecordingControl): Partial<Snapshot> {
  const { action, nextAudioSegment, pauseReason } = control;
  const isCurrent =
    control.expectedStateRevision === snapshot.stateRevision &&
    control.generation === snapshot.generation;
  if (!isCurrent || !allowedIn[action]?.includes(snapshot.state)) throw conflict();
  if (action === Action.CANCEL) {
    return { state: State.CANCELLED, captureReady: false, pendingControl: undefined };
  }
  const state = waitsForSeal[action];
  const resumeMode = resumeModeAfter(pauseReason);
  if (state) return { state, pendingControl: control, pauseReason, resumeMode };
  if (!nextAudioSegment) {
    throw new HttpError(400, 'RECORDING_SEGMENT_REQUIRED', 'The next audio segment is missing');
  }
  // After a skip, some audio is missing, so the uploaded recording is needed.
  const { fullRecordingRecoveryRequired: isIncomplete = false } = snapshot.watermarks ?? {};
  return {
    ...atSegmentStart(nextAudioSegment, isIncomplete || action === Action.SKIP_TO_LIVE),
    state: State.ACTIVE,
    captureBoundary: undefined,
    pauseReason,
    resumeMode,
  };
}

function afterSeal(snapshot: Snapshot, control: RecordingControl): Partial<Snapshot> {
  const { recording, stateRevision, generation } = snapshot;
  const { action, operationId } = control;
  const boundary = required(control.boundary, 'boundary');
  const isIncomplete = !hasArrived(snapshot, boundary);
  const watermarks = { ...snapshot.watermarks!, ...(isIncomplete && needsUpload) };
  const captured = { captureBoundary: boundary, captureReady: false, watermarks };
  const stopped = { ...captured, pendingControl: undefined };
  if (action === Action.PAUSE) return { ...stopped, state: State.PAUSED };
  const stopReceipt = create(RecordingStopReceiptSchema, {
    recording,
    operationId,
    stateRevision: stateRevision + 1n,
    generation,
    boundary,
    fullRecordingRecoveryRequired: watermarks.fullRecordingRecoveryRequired,
  });
  return { ...stopped, state: State.STOPPED, stopReceipt };
}
