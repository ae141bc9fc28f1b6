import { recorderErrorMessage } from '#features/recorder/recorderErrorMessage.ts';
import { showError } from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

/** This device cannot keep what is recorded: the user must know before any more is said. */
export function pauseForStorageFailure(failure: unknown): void {
  showError(recorderErrorMessage(failure));
  useRecorderStore.getState().pauseRecording('storage');
}
