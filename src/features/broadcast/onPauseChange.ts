import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';

/**
 * Calls `listener` whenever the recording is paused or continues. If the recording ends during a pause, it doesn't
 * continue. Returns a function that stops this.
 */
export function onPauseChange(listener: (isPaused: boolean) => void): () => void {
  let wasPaused = isPaused(useRecorderStore.getState());
  return useRecorderStore.subscribe((recorder) => {
    const hasChanged = wasPaused ? recorder.phase === 'recording' : isPaused(recorder);
    if (!hasChanged) return;
    wasPaused = !wasPaused;
    listener(wasPaused);
  });
}
