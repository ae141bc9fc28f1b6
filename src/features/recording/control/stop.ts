import { beginRealtimeDrain } from '#features/realtime/channel/reset.ts';
import { endLiveSound } from '#features/realtime/audio/drain.ts';
import { forgetConferenceRecording, managedRecording } from '#features/realtime/transcription.ts';
import { markAudioIncomplete } from '#features/realtime/channel/incompleteAudio.ts';
import { showError } from '#features/recorderState/changes.ts';
import { completeRetainedBroadcast } from '#features/recorderState/conference/broadcastCompletion.ts';
import { markBroadcastStopped } from '#features/recorderState/conference/broadcastMarkers.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { StopCause } from '#features/recorderState/actions.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { t } from '#i18n/texts.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { finishStoppedRecording } from '../finish/finishStoppedRecording.ts';
import { preserveRecording } from '../take/preserveRecording.ts';
import { type PreparedTake, runningTake, type Take } from '../take/take.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';

/** Stops the recorder, once it has heard its last second. What follows is told in `saveWhenStopped`. */
export function endRecording(take: Take, isByService = false): void {
  const { encoder, copies, clock, control } = take;
  beginRealtimeDrain();
  // Should it fail, the finish asks again.
  const managed = managedRecording();
  if (managed && !isByService) requestControl(managed, RecordingControlAction.STOP).catch(() => {});
  take.enter('stopping', {
    pausing: false,
    resuming: false,
    pauseReason: undefined,
    restoreSystemAudio: undefined,
    minimized: false,
  });
  // It tells its last time: whoever hears of that must not end the recording once more.
  clock.stop();
  control.stopDrain = take.afterLateSound(async () => {
    const drained = endLiveSound(isByService);
    copies?.stop();
    if (encoder && encoder.state !== 'inactive') encoder.stop();
    await drained;
  });
  control.stopDrain.catch(() => {});
}

/** Nobody is to wait for more of it. Should the service not hear that now, it is told again later. */
function endBroadcast({ request: { ownerId, conferenceTarget } }: Take): void {
  if (ownerId === undefined || conferenceTarget?.broadcast_id === undefined) return;
  // It is over, or another device's by now.
  if (useRecorderStore.getState().conferenceLoss) return;
  const broadcast = { ...conferenceTarget, broadcast_id: conferenceTarget.broadcast_id };
  markBroadcastStopped(ownerId, broadcast);
  completeRetainedBroadcast(ownerId, broadcast).catch(() => {});
}

/**
 * Ends the recording. Without a cause it was the user, who ends what is broadcast of it, too, and a start that has not led
 * to a recording yet.
 */
export function stopRecording(cause?: StopCause): void {
  const take = runningTake();
  if (take?.phase === 'starting' && !cause) take.leaveStart();
  if (!take?.isRunning) return;
  if (cause === 'broken') markAudioIncomplete();
  if (!cause || cause === 'console') forgetConferenceRecording();
  endRecording(take, cause === 'service');
  // What went wrong on the way was told there, and would sound now as if this recording had not been saved.
  showError();
  if (!cause) endBroadcast(take);
}

/** The recorder gave up by itself: what it has is saved, and lacks the rest. */
function endBrokenRecording(take: PreparedTake, event: Event): void {
  if (!take.isRunning) return;
  reportClientErrorThrottled('recording-encoder', 'unexpected_stop', {
    event: event.type,
    error_name: (event as ErrorEvent).error?.name,
    mime: take.encoder.mimeType,
    source: take.request.source,
    captured_bytes: take.copies.capturedBytes,
    mix_sample_rate: take.sound?.inputs.sampleRate,
    ...visibilityDiagnostics(),
  });
  stopRecording('broken');
  showError(t('errors.recordingInterrupted'));
}

/** Saves the recording when its recorder has stopped, or keeps it here for a user who has gone. */
export function saveWhenStopped(take: PreparedTake): void {
  const { encoder, copies, clock } = take;
  /** Set once the user is gone. */
  let keep: (() => void) | undefined;

  take.preserveOnSignOut = () =>
    new Promise((resolve) => {
      const durationSec = Math.max(1, clock.elapsedSeconds);
      keep = () => resolve(preserveRecording(take, durationSec));
      copies.pieces?.stopForRecovery();
      take.afterLastSound(() => {
        // One that was stopped a moment ago still hands over its last second, and then ends.
        if (encoder.state !== 'inactive') encoder.stop();
      });
    });

  encoder.onerror = (event) => endBrokenRecording(take, event);
  encoder.onstop = async (): Promise<void> => {
    endBrokenRecording(take, new Event('stop'));
    await copies.finishShellFile();
    take.preserveOnSignOut = undefined;
    if (keep) keep();
    else await finishStoppedRecording(take);
  };
}
