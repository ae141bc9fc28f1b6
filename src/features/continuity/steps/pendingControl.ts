import {
  type RecordingControl,
  RecordingControlAction,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import type { ManagedRecording } from '../managedRecording.ts';

/* The last control that the service may not have carried out yet. It is stored, so that the next page can repeat it. */

/** Stores a control until it is confirmed. During a stop, all other controls are ignored. */
export function setPendingControl(
  managed: ManagedRecording,
  pendingControl: RecordingControl,
): void {
  if (managed.kept.stopRequested && pendingControl.action !== RecordingControlAction.STOP) return;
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
