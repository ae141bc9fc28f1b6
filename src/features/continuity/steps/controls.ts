import {
  type RecordingControl,
  RecordingControlAction as Action,
  RecordingControlPhase as Phase,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState as State } from '#schema/vorlane/recording/v1/state_pb.ts';
import { isConflictError, isRejectedControlError } from '../errors.ts';
import { hasEnded } from '../lostRecording.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { refreshSnapshot } from '../snapshots.ts';
import type { LiveClock } from './nextSegment.ts';
import { adoptControl, giveUpControl, newControl, renewSkip } from './pendingControl.ts';
import { confirmControl, readConflict, sendControl } from './receipts.ts';

const attempts = 3;

/** The state in which an action may be requested again after a conflict. Other actions may be repeated in any state. */
const repeatableIn: Partial<Record<Action, State>> = {
  [Action.PAUSE]: State.ACTIVE,
  [Action.RESUME]: State.PAUSED,
  [Action.ROLLOVER]: State.ACTIVE,
};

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
    if (control?.phase === Phase.CAPTURE_SEALED) return confirmControl(managed, control);
    if (!control) {
      await readState(managed, action, attempt);
      const adopted = adoptControl(managed, action);
      if (adopted) return confirmControl(managed, adopted);
      control = newControl(managed, action, liveClock);
    }
    try {
      return await sendControl(managed, control);
    } catch (failure) {
      managed.assertActive();
      const adopted = await handleFailure(managed, control, failure, attempt === attempts);
      if (adopted) return confirmControl(managed, adopted);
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
    if (action === Action.SKIP_TO_LIVE && isRejectedControlError(failure))
      giveUpControl(managed, control);
    throw failure;
  }
  await readConflict(managed, control, failure);
  if (!isLastAttempt && renewSkip(managed, control)) return undefined;
  giveUpControl(managed, control);
  const adopted = adoptControl(managed, action);
  if (!adopted && (isLastAttempt || !mayRepeat(managed, action))) throw failure;
  return adopted;
}

/** Whether the action still makes sense in the current state. */
function mayRepeat({ snapshot }: ManagedRecording, action: Action): boolean {
  const needed = repeatableIn[action];
  return !hasEnded(snapshot) && (needed === undefined || needed === snapshot?.state);
}
