import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { recordingControlWaitMs } from '../limits.ts';
import { hasEnded } from '../lostRecording.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { requestControl } from './controls.ts';
import type { LiveClock } from './nextSegment.ts';
import { dropPendingControl } from './pendingControl.ts';
import { waitForSnapshot } from './waiting.ts';

/** Resumes a paused recording in a new segment. The service may need some time before it accepts audio. */
export async function requestResume(
  managed: ManagedRecording,
  liveClock?: LiveClock,
): Promise<void> {
  const control = await requestControl(managed, RecordingControlAction.RESUME, liveClock);
  // Remove the accepted control, because it would block the next pause.
  dropPendingControl(managed, control);
}

/** Resumes a paused recording, and waits until the service accepts audio. */
export async function resume(managed: ManagedRecording, liveClock?: LiveClock): Promise<void> {
  await requestResume(managed, liveClock);
  await waitForSnapshot(
    managed,
    (snapshot) => {
      if (hasEnded(snapshot) || managed.stopping)
        throw new Error('Recording resume was superseded');
      return snapshot.state === RecordingState.ACTIVE && snapshot.captureReady;
    },
    recordingControlWaitMs,
    'resume',
  );
}
