/*
 * Copies the upload progress of one recording into the recorder store. There is a single
 * subscription for the module, so watching a newer recording ends the watch on the older one.
 */
import { showFinishStage } from '#features/recorderState/changes.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { onProgress } from '#features/upload/copies/copyCache.ts';

let unsubscribe: (() => void) | undefined;

/** Shows how much of the newest recording has been uploaded. */
export function watchFinishUploadProgress(localId: string, signal: AbortSignal): void {
  unsubscribe?.();
  unsubscribe = onProgress((movingId, fraction) => {
    if (movingId !== localId) return;
    // Checked when progress arrives, so a watch that is no longer needed ends itself at its next
    // event.
    if (signal.aborted || !useRecorderStore.getState().finishStage) return unsubscribe?.();
    writeRecorder({ finishProgress: fraction });
  });
}

export function clearFinishProgress(): void {
  unsubscribe?.();
  unsubscribe = undefined;
  showFinishStage();
}
