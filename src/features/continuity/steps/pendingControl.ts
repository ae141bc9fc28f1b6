import { randomUuid } from '#base/random.ts';
import { create } from '#schema/runtime.ts';
import {
  type RecordingControl,
  RecordingControlAction as Action,
  RecordingControlPhase as Phase,
  RecordingControlSchema,
  RecordingPauseReason,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  type RealtimeRecordingSnapshot,
  RecordingState as State,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { type LiveClock, nextSegment } from './nextSegment.ts';

/* The last control that the service may not have carried out yet. It is stored, so that the next page can repeat it. */

/** Stores a control until it is confirmed. During a stop, all other controls are ignored. */
export function setPendingControl(
  managed: ManagedRecording,
  pendingControl: RecordingControl,
): void {
  if (managed.kept.stopRequested && pendingControl.action !== Action.STOP) return;
  managed.keep({ pendingControl });
}

/** Removes a control, unless another one has replaced it. */
export function dropPendingControl(
  managed: ManagedRecording,
  { operationId, phase }: Pick<RecordingControl, 'operationId' | 'phase'>,
): void {
  const { pendingControl: pending } = managed;
  if (pending?.operationId === operationId && pending.phase === phase)
    managed.keep({ pendingControl: undefined });
}

/** Creates and stores a control. A skip takes effect on this device at once. */
export function newControl(
  managed: ManagedRecording,
  action: Action,
  liveClock?: LiveClock,
): RecordingControl {
  const isPause = action === Action.PAUSE;
  const control = create(RecordingControlSchema, {
    recording: { recordingId: managed.id },
    operationId: randomUuid(),
    expectedStateRevision: managed.snapshot?.stateRevision,
    generation: managed.generation,
    action,
    phase: Phase.REQUEST,
    pauseReason: isPause ? RecordingPauseReason.USER : RecordingPauseReason.UNSPECIFIED,
    ...nextSegment(managed, action, liveClock),
  });
  setPendingControl(managed, control);
  if (action === Action.SKIP_TO_LIVE) {
    managed.sound.skipTo(control.nextAudioSegment!);
    managed.keep({ audioIncomplete: true });
  }
  return control;
}

/** Whether the service has already begun to carry out an action. */
const isUnderWay: Partial<Record<Action, (snapshot: RealtimeRecordingSnapshot) => boolean>> = {
  [Action.STOP]: ({ state }) => state === State.STOPPING,
  [Action.PAUSE]: ({ state }) => state === State.PAUSING || state === State.PAUSED,
  [Action.RESUME]: ({ state }) => state === State.RESUMING || state === State.ACTIVE,
  [Action.ROLLOVER]: ({ state, captureReady }) => state === State.ACTIVE && !captureReady,
};

/** Returns the pending control of another page or of the service, if it requests the same action. */
export function adoptControl(
  managed: ManagedRecording,
  action: Action,
): RecordingControl | undefined {
  const { snapshot } = managed;
  const control = snapshot?.pendingControl;
  if (!control || control.action !== action || !isUnderWay[action]?.(snapshot)) return undefined;
  setPendingControl(managed, control);
  return control;
}

/**
 * Adapts a skip to the current state, so that the capture needn't leave its new segment. Returns false for other
 * controls, and if the recording is no longer active.
 */
export function renewSkip(managed: ManagedRecording, control: RecordingControl): boolean {
  const { snapshot } = managed;
  if (control.action !== Action.SKIP_TO_LIVE || snapshot?.state !== State.ACTIVE) return false;
  const { stateRevision: expectedStateRevision, generation } = snapshot;
  const renewed = create(RecordingControlSchema, { ...control, expectedStateRevision, generation });
  setPendingControl(managed, renewed);
  return true;
}

/** Removes a control that the service has refused. After a refused skip, the capture returns to its former segment. */
export function giveUpControl(managed: ManagedRecording, control: RecordingControl): void {
  dropPendingControl(managed, control);
  const isInNext = managed.segment.segmentId === control.nextAudioSegment?.segmentId;
  if (control.action === Action.SKIP_TO_LIVE && isInNext) managed.sound.undoSkip();
}
