import { finishRealtimeCapture } from '#features/realtime/audio/realtimeCapture.ts';
import { closeRealtimeAudio } from '#features/realtime/audio/drain.ts';
import { channel } from '#features/realtime/channel/channel.ts';
import { beginRealtimeDrain } from '#features/realtime/channel/reset.ts';
import { deleteConferenceRealtimeCheckpoint } from '#features/realtime/checkpoints/keepCheckpoint.ts';
import {
  RecordingControlAction,
  RecordingPauseReason,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import { clearConferenceRecordingPointer } from '#features/recorder/conference/recoveryPointer.ts';
import { stopClock } from '#features/recorder/clock.ts';
import { running } from '#features/recorder/running.ts';
import { showError, showPhase } from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import type { RecorderPauseReason } from '#features/recorder/pauseReasons.ts';
import type { StopCause } from '#features/recorder/steps.ts';
import { markAudioIncomplete } from '#features/realtime/channel/incompleteAudio.ts';
import { afterLateSound } from './lateSound.ts';
import { pauseRecording } from './pause.ts';

const { UNSPECIFIED } = RecordingPauseReason;

/** A finished conference recording is not to be continued by the next page. */
function forgetConferenceRecording(): void {
  const { conference } = channel.session;
  if (!conference) return;
  const { ownerId, target } = conference;
  clearConferenceRecordingPointer(ownerId, target);
  channel.session.conference = undefined;
  void deleteConferenceRealtimeCheckpoint(ownerId, target);
}

/** What has been heard is still transcribed. */
async function drain(isByService: boolean): Promise<void> {
  const { continuity } = channel;
  if (!continuity || (continuity.liveOnly && !isByService)) return closeRealtimeAudio();
  await finishRealtimeCapture();
  if (!isByService) await continuity.persisted();
}

/** Its last seconds, and all the rest, are then taken care of by the finish. */
function endRecording(isByService = false): void {
  beginRealtimeDrain();
  // Should it fail, the finish asks again.
  if (!isByService) channel.continuity?.request(RecordingControlAction.STOP).catch(() => {});
  stopClock();
  const { recorder, segmented } = running.capture;
  showPhase('stopping', {
    pausing: false,
    resuming: false,
    pauseReason: undefined,
    restoreSystemAudio: undefined,
    minimized: false,
  });
  running.control.stopDrain = afterLateSound(async () => {
    const drained = drain(isByService);
    segmented?.stop();
    if (recorder && recorder.state !== 'inactive') recorder.stop();
    await drained;
  });
  running.control.stopDrain.catch(() => {});
}

const isRunning = (): boolean => {
  const { recording, stopping } = useRecorderStore.getState();
  return recording && !stopping;
};

/** A recording that the service manages pauses, and can go on later; another one ends. */
export function interruptRecording(reason: RecorderPauseReason = UNSPECIFIED): void {
  if (channel.continuity) pauseRecording(reason);
  else if (isRunning()) endRecording();
}

/** Ends the recording. Without a cause it was the user. */
export function stopRecording(cause?: StopCause): void {
  if (!isRunning()) return;
  if (cause === 'broken') markAudioIncomplete();
  if (!cause) forgetConferenceRecording();
  endRecording(cause === 'service');
  // What went wrong on the way was told there, and would sound now as if this recording had not been saved.
  if (!cause) showError();
}
