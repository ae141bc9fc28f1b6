import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';

/** Calls `listener` whenever the recording is paused or continues. Returns a function that stops this. */
export const onPauseChange = (listener: (isPaused: boolean) => void): (() => void) =>
  useRecorderStore.subscribe((now, before) => {
    if (isPaused(now) !== isPaused(before)) listener(isPaused(now));
  });
