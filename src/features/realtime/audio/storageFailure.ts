import { showError } from '#features/recorderState/changes.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';

/** This device cannot keep what is recorded: the user must know before any more is said. */
export function pauseForStorageFailure(failure: unknown): void {
  reportUnexpectedError(failure);
  const recorder = useRecorderStore.getState();
  // One that has ended only lacks live words. Whoever saves it tells what becomes of its sound.
  if (!isRecording(recorder)) return;
  recorder.pauseRecording('storage');
  showError(t('errors.chunkSaveFailed'));
}
