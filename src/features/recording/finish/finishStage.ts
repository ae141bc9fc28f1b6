/*
 * Turns the byte counts of one recording's upload into a fraction for the recorder. The module
 * holds one subscription, which a newer recording takes over.
 */
import { subscribeRecordingUploadProgress } from '#features/upload/segmented/sending/progress.ts';
import { showFinishProgress, showFinishStage } from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

let unsubscribe: (() => void) | undefined;

/** Shows how far the newest recording is on its way. */
export function watchFinishUploadProgress(localId: string, signal: AbortSignal): void {
  unsubscribe?.();
  unsubscribe = subscribeRecordingUploadProgress((progress) => {
    if (progress.localId !== localId) return;
    if (signal.aborted || !useRecorderStore.getState().finishStage) return unsubscribe?.();
    // With 50 of 200 bytes this is 0.25; with a total of 0 the divisor becomes 1, which avoids 0 /
    // 0.
    showFinishProgress(progress.uploadedBytes / Math.max(1, progress.totalBytes));
  });
}

export function clearFinishProgress(): void {
  unsubscribe?.();
  unsubscribe = undefined;
  showFinishStage();
}
