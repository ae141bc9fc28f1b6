import { create } from '#schema/runtime.ts';
import {
  type RecordingControl,
  RecordingControlAction as Action,
  RecordingControlPhase as Phase,
  RecordingControlSchema,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import { managedRecordingApi } from '../api.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { receiveSnapshot } from '../snapshots.ts';
import { sendRecordingControl } from './sendRecordingControl.ts';

/* For each control that it accepts, the service returns a receipt, and the state of the recording after it. */

const missingReceipt = () => new Error('Recording control receipt is missing');

const confirmedBy = (control: RecordingControl, stateRevision: bigint): RecordingControl =>
  create(RecordingControlSchema, { ...control, expectedStateRevision: stateRevision });

/** Sends a control, and returns the confirmed control. */
export async function sendControl(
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
export async function confirmControl(
  managed: ManagedRecording,
  control: RecordingControl,
): Promise<RecordingControl> {
  const { operation, snapshot } = await readReceipt(managed, control);
  managed.assertActive();
  if (operation?.operationId !== control.operationId || !snapshot) throw missingReceipt();
  receiveSnapshot(managed, snapshot);
  // A pause or stop gets its boundary only with its seal, so its request has none.
  const keepsBoundary =
    control.action === Action.ROLLOVER || control.action === Action.SKIP_TO_LIVE;
  const boundary = keepsBoundary ? control.boundary : undefined;
  const request = create(RecordingControlSchema, { ...control, phase: Phase.REQUEST, boundary });
  return confirmedBy(request, operation.stateRevision);
}

/**
 * Reads the current state after a conflict, which means that the recording has changed since the control was created.
 * Throws the conflict if the service has accepted the control before.
 */
export async function readConflict(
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
