/*
 * Moves a recording to its next audio segment in a fixed order: the captured audio must be stored,
 * then the control is requested, then a snapshot must show the new segment ready. If that last
 * wait fails, the control stays pending.
 */
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { recordingControlWaitMs } from '../limits.ts';
import { hasEnded } from '../lostRecording.ts';
import { type ManagedRecording } from '../managedRecording.ts';
import { requestControl } from './controls.ts';
import { dropPendingControl } from './pendingControl.ts';
import { waitUntilDurable } from './seal.ts';
import { waitForSnapshot } from './waiting.ts';

/** Continues the recording in a new segment, because the capture had to be started again. */
export async function rollover(managed: ManagedRecording): Promise<void> {
  managed.assertActive();
  if (!managed.kept.captureRolloverSupported)
    throw new Error('Recording capture rollover is not supported');
  await waitUntilDurable(managed);
  const control = await requestControl(managed, RecordingControlAction.ROLLOVER);
  const next = control.nextAudioSegment;
  if (!next) throw new Error('Recording rollover segment is missing');
  await waitForSnapshot(
    managed,
    (snapshot) => {
      // Throwing ends the wait at once instead of polling until the timeout.
      if (managed.stopping || hasEnded(snapshot))
        throw new Error('Recording rollover was superseded');
      // ACTIVE and `captureReady` could also hold for the old segment, so the segment ID has to
      // show that the switch has happened.
      return (
        snapshot.state === RecordingState.ACTIVE &&
        snapshot.captureReady &&
        snapshot.audioSegment?.segmentId === next.segmentId
      );
    },
    recordingControlWaitMs,
    'resume',
  );
  dropPendingControl(managed, control);
}
