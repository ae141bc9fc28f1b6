import { requestControl } from '#features/continuity/steps/controls.ts';
import { endLiveSound } from '#features/realtime/audio/drain.ts';
import { markAudioIncomplete } from '#features/realtime/channel/incompleteAudio.ts';
import { beginRealtimeDrain } from '#features/realtime/channel/reset.ts';
import { deleteConferenceRecovery } from '#features/realtime/transcription.ts';
import type { StopCause } from '#features/recorderState/actions.ts';
import { showError } from '#features/recorderState/changes.ts';
import { completeBroadcast } from '#features/recorderState/conference/broadcastCompletion.ts';
import { markBroadcastStopped } from '#features/recorderState/conference/broadcastMarkers.ts';
import { t } from '#i18n/texts.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { finishStoppedRecording } from '../finish/finishStoppedRecording.ts';
import { preserveRecording } from '../take/preserveRecording.ts';
import { type PreparedTake, runningTake, type Take } from '../take/take.ts';

/** Stops the encoder after it has received the last sound. `saveWhenStopped` then saves the recording. */
export function endRecording(take: Take, isByService = false): void {
  const { encoder, copies, clock, control, managed } = take;
  beginRealtimeDrain();
  // If this request fails, it is sent again while the recording is being saved.
  if (managed && !isByService) requestControl(managed, RecordingControlAction.STOP).catch(() => {});
  take.enter('stopping', {
    pausing: false,
    resuming: false,
    pauseReason: undefined,
    restoreSystemAudio: undefined,
    minimized: false,
  });
  // Stop the clock only after the phase has changed. The clock writes to the recorder's store, and the subscriber in
  // `quitGuardLink.ts` would stop the recording again.
  clock.stop();
  control.stopDrain = take.afterLateSound(async () => {
    const drained = endLiveSound(isByService);
    copies?.pieces?.stop();
    if (encoder && encoder.state !== 'inactive') encoder.stop();
    await drained;
  });
  control.stopDrain.catch(() => {});
}

/** Ends the broadcast for its audience. If the request fails, it is repeated later. */
function endBroadcast({ request: { ownerId, conferenceTarget } }: Take): void {
  if (ownerId === undefined || conferenceTarget?.broadcast_id === undefined) return;
  const broadcast = { ...conferenceTarget, broadcast_id: conferenceTarget.broadcast_id };
  markBroadcastStopped(ownerId, broadcast);
  completeBroadcast(ownerId, broadcast).catch(() => {});
}

/** Ends the recording. Without a cause, the user has stopped it, which also ends its broadcast or cancels a start. */
export function stopRecording(cause?: StopCause): void {
  const take = runningTake();
  if (take?.phase === 'starting' && !cause) {
    take.cancelStart(new DOMException('Start cancelled', 'AbortError'));
    // The start may still wait for the service, so close the microphone now.
    take.closeInputs();
  }
  if (!take?.isRunning) return;
  if (cause === 'broken') markAudioIncomplete();
  // After another cause, the next recording of the same conference session can continue this one.
  if (!cause || cause === 'console') deleteConferenceRecovery();
  endRecording(take, cause === 'service');
  // Remove earlier errors. Now they would look as if the recording had not been saved.
  showError();
  if (!cause) endBroadcast(take);
}

/** Ends the recording after its encoder has failed. The sound up to that point is saved. */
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

/**
 * Saves the recording when its encoder has stopped. If the user has signed out, keeps the recording on this device
 * instead.
 */
export function saveWhenStopped(take: PreparedTake): void {
  const { encoder, copies, clock } = take;
  /** Set when the user has signed out. */
  let keep: (() => void) | undefined;

  take.preserveOnSignOut = () =>
    new Promise((resolve) => {
      const durationSec = Math.max(1, clock.elapsedSeconds);
      keep = () => resolve(preserveRecording(take, durationSec));
      copies.pieces?.stopForRecovery();
      take.afterLastSound(() => {
        // Don't stop an encoder twice. A stopped encoder still delivers its last sound, and then fires `stop`.
        if (encoder.state !== 'inactive') encoder.stop();
      });
    });

  encoder.onerror = (event) => endBrokenRecording(take, event);
  encoder.onstop = async (): Promise<void> => {
    // If nobody has stopped the recording, its encoder has failed.
    endBrokenRecording(take, new Event('stop'));
    await copies.finishShellFile();
    take.preserveOnSignOut = undefined;
    if (keep) keep();
    else await finishStoppedRecording(take);
  };
}
