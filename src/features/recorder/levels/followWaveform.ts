import { useRecorderStore } from '../recorderStore.ts';

/** Tells the levels of the running recording, whenever there is a new one. */
export const followWaveform = (show: (levels: readonly number[]) => void): (() => void) =>
  useRecorderStore.subscribe(({ waveformLevels }, before) => {
    if (waveformLevels !== before.waveformLevels) show(waveformLevels);
  });
