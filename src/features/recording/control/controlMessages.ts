import { RecordingControlWaitTimeout } from '#features/continuity/errors.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { endError, showError, showPauseReason } from '#features/recorderState/changes.ts';
import { recorderErrorMessage } from '#features/recorderState/recorderErrorMessage.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { Take } from '../take/take.ts';

/* What the user of a paused recording reads of what the service says. */

const hasAudience = (): boolean => useRecorderStore.getState().conferenceTarget !== undefined;

/** Those who run a conference are told what exactly has not been confirmed. */
export function controlErrorMessage(failure: unknown): string {
  const stage = failure instanceof RecordingControlWaitTimeout ? failure.stage : undefined;
  return stage && hasAudience()
    ? t(`conference.recordingControl.${stage}Timeout`)
    : recorderErrorMessage(failure);
}

/** Who has read that this device stores nothing must not read that all is safe. */
const isDeviceFull = (): boolean => useRecorderStore.getState().pauseReason === 'storage';

/** The service may have had a reason of its own to pause. */
export function showServiceReason({ snapshot }: ManagedRecording): void {
  const reason = snapshot?.pauseReason;
  if (!reason || reason === RecordingPauseReason.USER || isDeviceFull()) return;
  showPauseReason(reason);
  if (reason === RecordingPauseReason.SILENCE) showError(t('microphone.silencePaused'));
}

/** Only those who run a conference read of a harmless failure. */
export function showControlFailure(
  { control }: Take,
  failure: unknown,
  { isHarmless }: { isHarmless: boolean },
): void {
  if ((isHarmless && !hasAudience()) || isDeviceFull()) return;
  control.failure = controlErrorMessage(failure);
  showError(control.failure);
}

export function endControlFailure({ control }: Take): void {
  if (control.failure) endError(control.failure);
  control.failure = undefined;
}
