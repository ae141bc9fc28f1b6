import {
  beginRealtimeDrain,
  endLiveSound,
  forgetConferenceRecording,
  managedRecording,
  markAudioIncomplete,
} from '#features/realtime/transcription.ts';
import { showError } from '#features/recorder/changes.ts';
import type { RecorderPauseReason } from '#features/recorder/pauseReasons.ts';
import type { StopCause } from '#features/recorder/steps.ts';
import {
  RecordingControlAction,
  RecordingPauseReason,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import { runningTake, type Take } from '../take/take.ts';
import { forgetRetry, pauseRecording } from './pause.ts';

/** Its last seconds, and all the rest, are then taken care of by the finish. */
function endRecording(take: Take, isByService = false): void {
  const { recorder, copies, clock, control } = take;
  forgetRetry(take);
  beginRealtimeDrain();
  // Should it fail, the finish asks again.
  if (!isByService)
    managedRecording()
      ?.request(RecordingControlAction.STOP)
      .catch(() => {});
  clock.stop();
  take.enter('stopping', {
    pausing: false,
    resuming: false,
    pauseReason: undefined,
    restoreSystemAudio: undefined,
    minimized: false,
  });
  control.stopDrain = take.afterLateSound(async () => {
    const drained = endLiveSound(isByService);
    copies?.stop();
    if (recorder && recorder.state !== 'inactive') recorder.stop();
    await drained;
  });
  control.stopDrain.catch(() => {});
}

const { UNSPECIFIED } = RecordingPauseReason;

/** A recording that the service manages pauses, and can go on later; another one ends. */
export function interruptRecording(reason: RecorderPauseReason = UNSPECIFIED): void {
  const take = runningTake();
  if (managedRecording()) pauseRecording(reason);
  else if (take?.isRunning) endRecording(take);
}

/** Ends the recording. Without a cause it was the user. */
export function stopRecording(cause?: StopCause): void {
  const take = runningTake();
  if (!take?.isRunning) return;
  if (cause === 'broken') markAudioIncomplete();
  if (!cause) forgetConferenceRecording();
  endRecording(take, cause === 'service');
  // What went wrong on the way was told there, and would sound now as if this recording had not been saved.
  if (!cause) showError();
}
