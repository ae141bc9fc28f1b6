import { showError } from '#features/recorder/changes.ts';
import { isRecording } from '#features/recorder/phase.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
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
