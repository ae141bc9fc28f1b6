import { showFinishStage } from '#features/recorderState/changes.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { onProgress } from '#features/upload/copies/copyCache.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';

let unsubscribe: (() => void) | undefined;

/** Shows how far the newest recording is on its way. */
export function watchFinishUploadProgress(localId: string, signal: AbortSignal): void {
  unsubscribe?.();
  unsubscribe = onProgress((movingId, fraction) => {
    if (movingId !== localId) return;
    if (signal.aborted || !useRecorderStore.getState().finishStage) return unsubscribe?.();
    writeRecorder({ finishProgress: fraction });
  });
}

export function clearFinishProgress(): void {
  unsubscribe?.();
  unsubscribe = undefined;
  showFinishStage();
}

/** How long each step took, for whoever wants to make them shorter. */
export function finishStopwatch() {
  const timings: Record<string, number> = {};
  let since = performance.now();
  return {
    note(step: string): void {
      timings[step] = Math.round(performance.now() - since);
      since = performance.now();
    },
    report(recordedSeconds: number): void {
      const total = Object.values(timings).reduce((sum, spent) => sum + spent, 0);
      const details = { ...timings, recorded_seconds: recordedSeconds, total_ms: total };
      console.warn('[recording-finish]', details);
      reportClientErrorThrottled('recording-finish', 'segmented_finish_timing', details);
    },
  };
}
