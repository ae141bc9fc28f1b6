import { showError } from '#features/recorderState/changes.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';

/** Pauses the recording and shows an error, because this device can't store any more sound. */
export function pauseForStorageFailure(failure: unknown): void {
  reportUnexpectedError(failure);
  const recorder = useRecorderStore.getState();
  // After the recording has stopped, show no error here. Missing sound is reported when the recording is saved.
  if (!isRecording(recorder)) return;
  recorder.pauseRecording('storage');
  showError(t('errors.chunkSaveFailed'));
}
