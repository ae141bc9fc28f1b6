import { RecordingControlWaitTimeout } from '#features/continuity/errors.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { showError, showPauseReason } from '#features/recorderState/changes.ts';
import { recorderErrorMessage } from '#features/recorderState/recorderErrorMessage.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';

/* Shows messages when the service refuses or doesn't confirm a pause or its end, or when the service itself pauses the
   recording. */

export const hasAudience = (): boolean =>
  useRecorderStore.getState().conferenceTarget !== undefined;

/**
 * Returns the message for a pause that could not be made or ended. Organizers of a conference read which step was not
 * confirmed.
 */
export function controlErrorMessage(failure: unknown): string {
  const stage = failure instanceof RecordingControlWaitTimeout ? failure.stage : undefined;
  return stage && hasAudience()
    ? t(`conference.recordingControl.${stage}Timeout`)
    : recorderErrorMessage(failure);
}

/**
 * Whether the recording is paused because this device can't store it. No other message may replace the message about
 * this.
 */
export const isDeviceFull = (): boolean => useRecorderStore.getState().pauseReason === 'storage';

/** Shows the service's own reason for the pause, if there is one. */
export function showServiceReason({ snapshot }: ManagedRecording): void {
  const reason = snapshot?.pauseReason;
  if (!reason || reason === RecordingPauseReason.USER || isDeviceFull()) return;
  showPauseReason(reason);
  if (reason === RecordingPauseReason.SILENCE) showError(t('microphone.silencePaused'));
}
