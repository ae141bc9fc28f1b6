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
import { type ManagedRecordingContinuity, hasEnded } from '../managedRecording.ts';
import { isConflictError, isRejectedControlError } from '../errors.ts';
import { recordingControlWaitMs } from '../limits.ts';
import { type LiveClock, nextSegment } from './nextSegment.ts';
import { sendRecordingControl } from './sendRecordingControl.ts';
import { receiveSnapshot, refreshSnapshot } from '../snapshots.ts';
import { waitForSnapshot } from './waiting.ts';

const opensSegment = [Action.RESUME, Action.ROLLOVER, Action.SKIP_TO_LIVE];

/** In which states the service is already doing what a control asks for. */
const isUnderWay: Partial<Record<Action, (snapshot: RealtimeRecordingSnapshot) => boolean>> = {
  [Action.STOP]: ({ state }) => state === State.STOPPING,
  [Action.PAUSE]: ({ state }) => state === State.PAUSING || state === State.PAUSED,
  [Action.RESUME]: ({ state }) => state === State.RESUMING || state === State.ACTIVE,
  [Action.ROLLOVER]: ({ state, captureReady }) => state === State.ACTIVE && !captureReady,
};

/** The states in which a refused control may be asked for once more. */
const mayBegin: Partial<Record<Action, State>> = {
  [Action.RESUME]: State.PAUSED,
  [Action.ROLLOVER]: State.ACTIVE,
  [Action.PAUSE]: State.ACTIVE,
};

const attempts = 3;

/** Keeps a control until it is carried out. Beside a stop nothing else counts. */
export function setPendingControl(
  recording: ManagedRecordingContinuity,
  pendingControl: RecordingControl,
) {
  if (recording.kept.stopRequested && pendingControl.action !== Action.STOP) return;
  recording.keep({ pendingControl });
}

export function dropPendingControl(
  recording: ManagedRecordingContinuity,
  { operationId, phase }: Pick<RecordingControl, 'operationId' | 'phase'>,
): void {
  const { pendingControl: pending } = recording;
  if (pending?.operationId === operationId && pending.phase === phase)
    recording.keep({ pendingControl: undefined });
}

function assertWanted(recording: ManagedRecordingContinuity, action: Action): void {
  recording.assertActive();
  if (recording.stopping && action !== Action.STOP)
    throw new Error('Recording control was superseded by STOP');
}

/** Asks the service for a change of the recording. Who asks for the same at the same time shares the answer. */
export async function requestControl(
  recording: ManagedRecordingContinuity,
  action: Action,
  liveClock?: LiveClock,
): Promise<RecordingControl> {
  recording.assertActive();
  if (action === Action.STOP) recording.keep({ stopRequested: true });
  const { requests } = recording;
  const running = requests.get(action);
  if (running) return running;
  const request = carryOut(recording, action, liveClock);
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
  recording: ManagedRecordingContinuity,
  action: Action,
  liveClock?: LiveClock,
): Promise<RecordingControl> {
  for (let attempt = 1; ; attempt += 1) {
    assertWanted(recording, action);
    const { pendingControl: pending } = recording;
    const known = pending?.action === action ? pending : undefined;
    if (known?.phase === Phase.CAPTURE_SEALED) return confirm(recording, known);
    if (!known) {
      // Whoever goes on is speaking already, and a refusal tells what has changed.
      const isSure = action === Action.RESUME && recording.snapshot?.state === State.PAUSED;
      if (!isSure || attempt > 1) await readState(recording, action);
      const adopted = adoptControl(recording, action);
      if (adopted) return confirm(recording, adopted);
    }
    const control = known ?? newControl(recording, action, liveClock);
    try {
      return await send(recording, control);
    } catch (failure) {
      recording.assertActive();
      if (!isConflictError(failure)) {
        if (action === Action.SKIP_TO_LIVE && isRejectedControlError(failure))
          giveUp(recording, control);
        throw failure;
      }
      const other = await settleConflict(recording, control, failure, attempt === attempts);
      if (other) return confirm(recording, other);
    }
  }
}

/** A recording that could not be resumed is stopped as it was seen last. */
async function readState(recording: ManagedRecordingContinuity, action: Action): Promise<void> {
  const isKnown = recording.resumeAbandoned && recording.snapshot;
  if (action === Action.STOP && isKnown) return;
  await refreshSnapshot(recording);
  assertWanted(recording, action);
}

/** Another page, or the service itself, may have asked for the same. */
function adoptControl(
  recording: ManagedRecordingContinuity,
  action: Action,
): RecordingControl | undefined {
  const { snapshot } = recording;
  const control = snapshot?.pendingControl;
  if (!control || control.action !== action || !isUnderWay[action]?.(snapshot)) return undefined;
  setPendingControl(recording, control);
  return control;
}

function newControl(
  recording: ManagedRecordingContinuity,
  action: Action,
  liveClock?: LiveClock,
): RecordingControl {
  const isPause = action === Action.PAUSE;
  const control = create(RecordingControlSchema, {
    recording: { recordingId: recording.id },
    operationId: randomUuid(),
    expectedStateRevision: recording.snapshot?.stateRevision,
    generation: recording.generation,
    action,
    phase: Phase.REQUEST,
    pauseReason: isPause ? RecordingPauseReason.USER : RecordingPauseReason.UNSPECIFIED,
    ...(opensSegment.includes(action) && nextSegment(recording, action, liveClock)),
  });
  setPendingControl(recording, control);
  if (action === Action.SKIP_TO_LIVE) {
    recording.placeBeforeSkip = recording.place;
    recording.enterSegment(control.nextAudioSegment!);
    recording.keep({ audioIncomplete: true });
  }
  return control;
}

/** Forgets a control that the service does not want. After a skip, capture goes back to where it was. */
function giveUp(recording: ManagedRecordingContinuity, control: RecordingControl): void {
  dropPendingControl(recording, control);
  const { placeBeforeSkip, segment } = recording;
  const isInNext = segment.segmentId === control.nextAudioSegment?.segmentId;
  if (control.action !== Action.SKIP_TO_LIVE || !placeBeforeSkip || !isInNext) return;
  recording.place = placeBeforeSkip;
  recording.save();
}

const missingReceipt = () => new Error('Recording control receipt is missing');

const confirmedBy = (control: RecordingControl, stateRevision: bigint): RecordingControl =>
  create(RecordingControlSchema, { ...control, expectedStateRevision: stateRevision });

async function send(
  recording: ManagedRecordingContinuity,
  control: RecordingControl,
): Promise<RecordingControl> {
  const { kept, signal } = recording;
  const request = { control, captureToken: kept.token };
  const { operation, snapshot } = await sendRecordingControl(request, signal);
  recording.assertActive();
  if (operation?.operationId !== control.operationId || !snapshot) throw missingReceipt();
  receiveSnapshot(recording, snapshot);
  return confirmedBy(control, operation.stateRevision);
}

const readReceipt = (
  { id, signal }: ManagedRecordingContinuity,
  { operationId }: RecordingControl,
) => managedRecordingApi.getRealtimeRecording(id, { operationId, phase: Phase.REQUEST }, signal);

/** Has the service confirm a control that it took before. */
async function confirm(
  recording: ManagedRecordingContinuity,
  control: RecordingControl,
): Promise<RecordingControl> {
  const { operation, snapshot } = await readReceipt(recording, control);
  recording.assertActive();
  if (operation?.operationId !== control.operationId || !snapshot) throw missingReceipt();
  receiveSnapshot(recording, snapshot);
  const keepsBoundary =
    control.action === Action.ROLLOVER || control.action === Action.SKIP_TO_LIVE;
  const boundary = keepsBoundary ? control.boundary : undefined;
  const request = create(RecordingControlSchema, { ...control, phase: Phase.REQUEST, boundary });
  return confirmedBy(request, operation.stateRevision);
}

/**
 * The recording has changed since the control was made. Answers the control of another that does the same; fails when
 * there is no point in asking once more.
 */
async function settleConflict(
  recording: ManagedRecordingContinuity,
  control: RecordingControl,
  conflict: unknown,
  isLast: boolean,
): Promise<RecordingControl | undefined> {
  const { operation, snapshot } = await readReceipt(recording, control);
  recording.assertActive();
  if (!snapshot) throw conflict;
  receiveSnapshot(recording, snapshot);
  if (operation) throw conflict;

  const { action } = control;
  const { state, stateRevision, generation } = recording.snapshot ?? snapshot;
  if (action === Action.SKIP_TO_LIVE && state === State.ACTIVE && !isLast) {
    const renewed = { ...control, expectedStateRevision: stateRevision, generation };
    setPendingControl(recording, create(RecordingControlSchema, renewed));
    return undefined;
  }
  giveUp(recording, control);
  const adopted = adoptControl(recording, action);
  if (adopted) return adopted;
  const needed = mayBegin[action];
  if (isLast || hasEnded(recording.snapshot) || (needed && needed !== state)) throw conflict;
  return undefined;
}

/** Lets the service open the next stretch of a paused recording. It may take a moment to be ready for it. */
export async function requestResume(
  recording: ManagedRecordingContinuity,
  liveClock?: LiveClock,
): Promise<void> {
  const control = await requestControl(recording, Action.RESUME, liveClock);
  // The service has it. Still pending, it would stand in the way of the next pause that the service makes by itself.
  dropPendingControl(recording, control);
}

/** The same, and waits until the service is ready. */
export async function resume(
  recording: ManagedRecordingContinuity,
  liveClock?: LiveClock,
): Promise<void> {
  await requestResume(recording, liveClock);
  const isReady = (snapshot: RealtimeRecordingSnapshot) => {
    if (hasEnded(snapshot) || recording.stopping)
      throw new Error('Recording resume was superseded');
    return snapshot.state === State.ACTIVE && snapshot.captureReady;
  };
  await waitForSnapshot(recording, isReady, recordingControlWaitMs, 'resume');
}
