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
import { type LiveClock, nextSegment } from './nextSegment.ts';
import { dropPendingControl, setPendingControl } from './pendingControl.ts';
import { sendRecordingControl } from './sendRecordingControl.ts';
import { receiveSnapshot, refreshSnapshot } from '../snapshots.ts';
import { hasEnded } from '../lostRecording.ts';

interface ActionRules {
  /** Whether the service has already begun to carry out the action. */
  isUnderWay: (snapshot: RealtimeRecordingSnapshot) => boolean;
  /** The state in which the action may be requested again after a conflict. Undefined if any state will do. */
  repeatIn?: State;
}

/** The actions that another page, or the service itself, may already have begun. */
const rules: Partial<Record<Action, ActionRules>> = {
  [Action.STOP]: { isUnderWay: ({ state }) => state === State.STOPPING },
  [Action.PAUSE]: {
    isUnderWay: ({ state }) => state === State.PAUSING || state === State.PAUSED,
    repeatIn: State.ACTIVE,
  },
  [Action.RESUME]: {
    isUnderWay: ({ state }) => state === State.RESUMING || state === State.ACTIVE,
    repeatIn: State.PAUSED,
  },
  [Action.ROLLOVER]: {
    isUnderWay: ({ state, captureReady }) => state === State.ACTIVE && !captureReady,
    repeatIn: State.ACTIVE,
  },
};

const attempts = 3;

function assertNotSuperseded(managed: ManagedRecording, action: Action): void {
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
    assertNotSuperseded(managed, action);
    const { pendingControl: pending } = managed;
    let control = pending?.action === action ? pending : undefined;
    if (control?.phase === Phase.CAPTURE_SEALED) return confirm(managed, control);
    if (!control) {
      await readState(managed, action, attempt);
      const adopted = adoptControl(managed, action);
      if (adopted) return confirm(managed, adopted);
      control = newControl(managed, action, liveClock);
    }
    try {
      return await send(managed, control);
    } catch (failure) {
      managed.assertActive();
      const adopted = await handleFailure(managed, control, failure, attempt === attempts);
      if (adopted) return confirm(managed, adopted);
    }
  }
}

/** Reads the current state of the recording, unless its last known state is enough for the action. */
async function readState(
  managed: ManagedRecording,
  action: Action,
  attempt: number,
): Promise<void> {
  const { snapshot, resumeAbandoned } = managed;
  if (action === Action.STOP && resumeAbandoned && snapshot) return;
  // The user is already speaking after a pause, so read the state only after a conflict.
  if (action === Action.RESUME && snapshot?.state === State.PAUSED && attempt === 1) return;
  await refreshSnapshot(managed);
  assertNotSuperseded(managed, action);
}

/** Returns the pending control of another page or of the service, if it requests the same action. */
function adoptControl(managed: ManagedRecording, action: Action): RecordingControl | undefined {
  const { snapshot } = managed;
  const control = snapshot?.pendingControl;
  if (!control || control.action !== action || !rules[action]?.isUnderWay(snapshot))
    return undefined;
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
    ...nextSegment(managed, action, liveClock),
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
 * Decides what follows after a control has failed. Returns a control of another page that does the same, or undefined if
 * the next attempt makes sense. Otherwise throws the failure.
 */
async function handleFailure(
  managed: ManagedRecording,
  control: RecordingControl,
  failure: unknown,
  isLastAttempt: boolean,
): Promise<RecordingControl | undefined> {
  const { action } = control;
  if (!isConflictError(failure)) {
    if (action === Action.SKIP_TO_LIVE && isRejectedControlError(failure)) giveUp(managed, control);
    throw failure;
  }
  await readConflict(managed, control, failure);
  if (!isLastAttempt && renewSkip(managed, control)) return undefined;
  giveUp(managed, control);
  const adopted = adoptControl(managed, action);
  if (!adopted && (isLastAttempt || !mayRepeat(managed, action))) throw failure;
  return adopted;
}

/**
 * Reads the current state after a conflict, which means that the recording has changed since the control was created.
 * Throws the conflict if the service has accepted the control before.
 */
async function readConflict(
  managed: ManagedRecording,
  control: RecordingControl,
  conflict: unknown,
): Promise<void> {
  const { operation, snapshot } = await readReceipt(managed, control);
  managed.assertActive();
  if (!snapshot) throw conflict;
  receiveSnapshot(managed, snapshot);
  if (operation) throw conflict;
}

/**
 * Adapts a skip to the current state, so that the capture needn't leave its new segment. Returns false for other
 * controls, and if the recording is no longer active.
 */
function renewSkip(managed: ManagedRecording, control: RecordingControl): boolean {
  const { snapshot } = managed;
  if (control.action !== Action.SKIP_TO_LIVE || snapshot?.state !== State.ACTIVE) return false;
  const { stateRevision: expectedStateRevision, generation } = snapshot;
  const renewed = create(RecordingControlSchema, { ...control, expectedStateRevision, generation });
  setPendingControl(managed, renewed);
  return true;
}

/** Whether the action still makes sense in the current state. */
function mayRepeat({ snapshot }: ManagedRecording, action: Action): boolean {
  const { repeatIn = snapshot?.state } = rules[action] ?? {};
  return !hasEnded(snapshot) && snapshot?.state === repeatIn;
}
