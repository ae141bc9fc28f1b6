import { subscribeRecordingUploadProgress } from '#features/upload/segmented/progress.ts';
import type { RecorderState } from '#features/recorder/state.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

let unsubscribe: (() => void) | undefined;

/** Shows how far the newest recording is on its way. */
export function watchFinishUploadProgress(localId: string, signal: AbortSignal): void {
  unsubscribe?.();
  unsubscribe = subscribeRecordingUploadProgress((progress) => {
    if (progress.localId !== localId) return;
    if (signal.aborted || !useRecorderStore.getState().finishStage) return unsubscribe?.();
    const finishProgress = progress.uploadedBytes / Math.max(1, progress.totalBytes);
    useRecorderStore.setState({ finishProgress });
  });
}

export const showFinishStage = (finishStage: RecorderState['finishStage']): void =>
  useRecorderStore.setState({ finishStage, finishProgress: undefined });

export function clearFinishProgress(): void {
  unsubscribe?.();
  unsubscribe = undefined;
  showFinishStage(undefined);
}
