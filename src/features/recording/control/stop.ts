import {
  beginRealtimeDrain,
  endLiveSound,
  forgetConferenceRecording,
  managedRecording,
  markAudioIncomplete,
} from '#features/realtime/transcription.ts';
import {
  RecordingControlAction,
  RecordingPauseReason,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import { stopClock } from '#features/recorder/clock.ts';
import { running } from '#features/recorder/running.ts';
import { showError, showPhase } from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import type { RecorderPauseReason } from '#features/recorder/pauseReasons.ts';
import type { StopCause } from '#features/recorder/steps.ts';
import { afterLateSound } from './lateSound.ts';
import { pauseRecording } from './pause.ts';

const { UNSPECIFIED } = RecordingPauseReason;

/** Its last seconds, and all the rest, are then taken care of by the finish. */
function endRecording(isByService = false): void {
  beginRealtimeDrain();
  // Should it fail, the finish asks again.
  if (!isByService)
    managedRecording()
      ?.request(RecordingControlAction.STOP)
      .catch(() => {});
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
    const drained = endLiveSound(isByService);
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
  if (managedRecording()) pauseRecording(reason);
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
