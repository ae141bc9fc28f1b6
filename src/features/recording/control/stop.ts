import {
  beginRealtimeDrain,
  endLiveSound,
  forgetConferenceRecording,
  managedRecording,
  markAudioIncomplete,
} from '#features/realtime/transcription.ts';
import { showError } from '#features/recorder/changes.ts';
import { completeRetainedBroadcast } from '#features/recorder/conference/broadcastCompletion.ts';
import {
  isBroadcastEnded,
  markBroadcastStopped,
} from '#features/recorder/conference/broadcastMarkers.ts';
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

/** Nobody is to wait for more of it. Should the service not hear that now, it is told again later. */
function endBroadcast({ request: { ownerId, conferenceTarget } }: Take): void {
  if (ownerId === undefined || conferenceTarget?.broadcast_id === undefined) return;
  const broadcast = { ...conferenceTarget, broadcast_id: conferenceTarget.broadcast_id };
  if (isBroadcastEnded(ownerId, broadcast)) return;
  markBroadcastStopped(ownerId, broadcast);
  completeRetainedBroadcast(ownerId, broadcast).catch(() => {});
}

/** Ends the recording. Without a cause it was the user, who ends what is broadcast of it, too. */
export function stopRecording(cause?: StopCause): void {
  const take = runningTake();
  if (!take?.isRunning) return;
  const isWanted = !cause || cause === 'console';
  if (cause === 'broken') markAudioIncomplete();
  if (isWanted) forgetConferenceRecording();
  endRecording(take, cause === 'service');
  // What went wrong on the way was told there, and would sound now as if this recording had not been saved.
  if (isWanted) showError();
  if (!cause) endBroadcast(take);
}
