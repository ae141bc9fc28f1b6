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
import { managedRecordingApi } from '../api.ts';
import { type ManagedRecording } from '../managedRecording.ts';
import { isConflictError, isRejectedControlError } from '../errors.ts';
import { recordingControlWaitMs } from '../limits.ts';
import { type LiveClock, nextSegment } from './nextSegment.ts';
import { sendRecordingControl } from './sendRecordingControl.ts';
import { receiveSnapshot, refreshSnapshot } from '../snapshots.ts';
import { waitForSnapshot } from './waiting.ts';
import { hasEnded } from '../lostRecording.ts';

const opensSegment = [Action.RESUME, Action.ROLLOVER, Action.SKIP_TO_LIVE];

/** Whether the service has already begun to carry out an action. */
const isUnderWay: Partial<Record<Action, (snapshot: RealtimeRecordingSnapshot) => boolean>> = {
  [Action.STOP]: ({ state }) => state === State.STOPPING,
  [Action.PAUSE]: ({ state }) => state === State.PAUSING || state === State.PAUSED,
  [Action.RESUME]: ({ state }) => state === State.RESUMING || state === State.ACTIVE,
  [Action.ROLLOVER]: ({ state, captureReady }) => state === State.ACTIVE && !captureReady,
};

/** The state in which a control may be requested again after it was refused. */
const mayBegin: Partial<Record<Action, State>> = {
  [Action.RESUME]: State.PAUSED,
  [Action.ROLLOVER]: State.ACTIVE,
  [Action.PAUSE]: State.ACTIVE,
};

const attempts = 3;

/** Stores a control until it is confirmed. During a stop, all other controls are ignored. */
export function setPendingControl(managed: ManagedRecording, pendingControl: RecordingControl) {
  if (managed.kept.stopRequested && pendingControl.action !== Action.STOP) return;
  managed.keep({ pendingControl });
}

export function dropPendingControl(
  managed: ManagedRecording,
  { operationId, phase }: Pick<RecordingControl, 'operationId' | 'phase'>,
): void {
  const { pendingControl: pending } = managed;
  if (pending?.operationId === operationId && pending.phase === phase)
    managed.keep({ pendingControl: undefined });
}

function assertWanted(managed: ManagedRecording, action: Action): void {
  managed.assertActive();
  if (managed.stopping && action !== Action.STOP)
    throw new Error('Recording control was superseded by STOP');
}

/** Requests a change of the recording from the service. Simultaneous calls for the same action share one request. */
export async function requestControl(
  managed: ManagedRecording,
  action: Action,
  liveClock?: LiveClock,
): Promise<RecordingControl> {
  managed.assertActive();
  if (action === Action.STOP) managed.keep({ stopRequested: true });
  const { requests } = managed;
  const running = requests.get(action);
  if (running) return running;
  const request = carryOut(managed, action, liveClock);
  requests.set(action, request);
  try {
    const control = await request;
    if (action !== Action.STOP) requests.delete(action);
    return control;
  } catch (failure) {
    requests.delete(action);
    throw failure;
  }
}

async function carryOut(
  managed: ManagedRecording,
  action: Action,
  liveClock?: LiveClock,
): Promise<RecordingControl> {
  for (let attempt = 1; ; attempt += 1) {
    assertWanted(managed, action);
    const { pendingControl: pending } = managed;
    const pendingControl = pending?.action === action ? pending : undefined;
    if (pendingControl?.phase === Phase.CAPTURE_SEALED) return confirm(managed, pendingControl);
    if (!pendingControl) {
      // Resume a paused recording without reading its state first, because the user is already speaking.
      const isStateKnown = action === Action.RESUME && managed.snapshot?.state === State.PAUSED;
      if (!isStateKnown || attempt > 1) await readState(managed, action);
      const adopted = adoptControl(managed, action);
      if (adopted) return confirm(managed, adopted);
    }
    const control = pendingControl ?? newControl(managed, action, liveClock);
    try {
      return await send(managed, control);
    } catch (failure) {
      managed.assertActive();
      if (!isConflictError(failure)) {
        if (action === Action.SKIP_TO_LIVE && isRejectedControlError(failure))
          giveUp(managed, control);
        throw failure;
      }
      const other = await settleConflict(managed, control, failure, attempt === attempts);
      if (other) return confirm(managed, other);
    }
  }
}

/** Reads the current state of the recording, unless its last known state is enough for a stop. */
async function readState(managed: ManagedRecording, action: Action): Promise<void> {
  const isKnown = managed.resumeAbandoned && managed.snapshot;
  if (action === Action.STOP && isKnown) return;
  await refreshSnapshot(managed);
  assertWanted(managed, action);
}

/** Returns the pending control of another page or of the service, if it requests the same action. */
function adoptControl(managed: ManagedRecording, action: Action): RecordingControl | undefined {
  const { snapshot } = managed;
  const control = snapshot?.pendingControl;
  if (!control || control.action !== action || !isUnderWay[action]?.(snapshot)) return undefined;
  setPendingControl(managed, control);
  return control;
}

function newControl(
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
    ...(opensSegment.includes(action) && nextSegment(managed, action, liveClock)),
  });
  setPendingControl(managed, control);
  if (action === Action.SKIP_TO_LIVE) {
    managed.sound.skipTo(control.nextAudioSegment!);
    managed.keep({ audioIncomplete: true });
  }
  return control;
}

/** Removes a control that the service has refused. After a refused skip, the capture returns to its former segment. */
function giveUp(managed: ManagedRecording, control: RecordingControl): void {
  dropPendingControl(managed, control);
  const isInNext = managed.segment.segmentId === control.nextAudioSegment?.segmentId;
  if (control.action === Action.SKIP_TO_LIVE && isInNext) managed.sound.undoSkip();
}

const missingReceipt = () => new Error('Recording control receipt is missing');

const confirmedBy = (control: RecordingControl, stateRevision: bigint): RecordingControl =>
  create(RecordingControlSchema, { ...control, expectedStateRevision: stateRevision });

async function send(
  managed: ManagedRecording,
  control: RecordingControl,
): Promise<RecordingControl> {
  const { kept, signal } = managed;
  const request = { control, captureToken: kept.token };
  const { operation, snapshot } = await sendRecordingControl(request, signal);
  managed.assertActive();
  if (operation?.operationId !== control.operationId || !snapshot) throw missingReceipt();
  receiveSnapshot(managed, snapshot);
  return confirmedBy(control, operation.stateRevision);
}

const readReceipt = ({ id, signal }: ManagedRecording, { operationId }: RecordingControl) =>
  managedRecordingApi.getRealtimeRecording(id, { operationId, phase: Phase.REQUEST }, signal);

/** Reads the service's receipt for a control that was accepted before, and returns the confirmed control. */
async function confirm(
  managed: ManagedRecording,
  control: RecordingControl,
): Promise<RecordingControl> {
  const { operation, snapshot } = await readReceipt(managed, control);
  managed.assertActive();
  if (operation?.operationId !== control.operationId || !snapshot) throw missingReceipt();
  receiveSnapshot(managed, snapshot);
  const keepsBoundary =
    control.action === Action.ROLLOVER || control.action === Action.SKIP_TO_LIVE;
  const boundary = keepsBoundary ? control.boundary : undefined;
  const request = create(RecordingControlSchema, { ...control, phase: Phase.REQUEST, boundary });
  return confirmedBy(request, operation.stateRevision);
}

/**
 * Handles a conflict, which means that the recording has changed since the control was created. Returns a control of
 * another page that does the same, if there is one.
 */
async function settleConflict(
  managed: ManagedRecording,
  control: RecordingControl,
  conflict: unknown,
  isLast: boolean,
): Promise<RecordingControl | undefined> {
  const { operation, snapshot } = await readReceipt(managed, control);
  managed.assertActive();
  if (!snapshot) throw conflict;
  receiveSnapshot(managed, snapshot);
  if (operation) throw conflict;

  const { action } = control;
  const { state, stateRevision, generation } = managed.snapshot ?? snapshot;
  if (action === Action.SKIP_TO_LIVE && state === State.ACTIVE && !isLast) {
    const renewed = { ...control, expectedStateRevision: stateRevision, generation };
    setPendingControl(managed, create(RecordingControlSchema, renewed));
    return undefined;
  }
  giveUp(managed, control);
  const adopted = adoptControl(managed, action);
  if (adopted) return adopted;
  const needed = mayBegin[action];
  if (isLast || hasEnded(managed.snapshot) || (needed && needed !== state)) throw conflict;
  return undefined;
}

/** Resumes a paused recording in a new segment. The service may need some time before it accepts audio. */
export async function requestResume(
  managed: ManagedRecording,
  liveClock?: LiveClock,
): Promise<void> {
  const control = await requestControl(managed, Action.RESUME, liveClock);
  // Remove the accepted control, because it would block the next pause.
  dropPendingControl(managed, control);
}

/** Resumes a paused recording, and waits until the service accepts audio. */
export async function resume(managed: ManagedRecording, liveClock?: LiveClock): Promise<void> {
  await requestResume(managed, liveClock);
  const isReady = (snapshot: RealtimeRecordingSnapshot) => {
    if (hasEnded(snapshot) || managed.stopping) throw new Error('Recording resume was superseded');
    return snapshot.state === State.ACTIVE && snapshot.captureReady;
  };
  await waitForSnapshot(managed, isReady, recordingControlWaitMs, 'resume');
}
