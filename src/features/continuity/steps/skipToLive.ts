import { singleFlight } from '#base/singleFlight.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { recordingControlWaitMs } from '../limits.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { requestControl } from './controls.ts';
import type { LiveClock } from './nextSegment.ts';
import { dropPendingControl } from './pendingControl.ts';
import { waitForSnapshot } from './waiting.ts';

/** Skips the unsent audio of a live-only recording, and continues with the current sound. */
export const skipToLive = singleFlight<Parameters<typeof skip>, void>(skip, (managed) => managed);

async function skip(managed: ManagedRecording, liveClock?: LiveClock): Promise<void> {
  managed.assertActive();
  if (!managed.liveOnly || managed.stopping) return;
  const control = await requestControl(managed, RecordingControlAction.SKIP_TO_LIVE, liveClock);
  const { generation } = await waitForSnapshot(
    managed,
    (snapshot) => {
      if (managed.stopping || snapshot.state !== RecordingState.ACTIVE)
        throw new Error('Live capture switch was superseded');
      const isThere = snapshot.audioSegment?.segmentId === control.nextAudioSegment?.segmentId;
      return snapshot.generation > control.generation || (snapshot.captureReady && isThere);
    },
    recordingControlWaitMs,
    'resume',
  );
  dropPendingControl(managed, control);
  // If the recording was attached again during the skip, more audio is missing, so it has to skip again.
  managed.liveEdgeRequired = generation > control.generation;
}
