import { followThrottledRecorder, seenRecorder } from './seenRecorder.ts';

/** Tells the levels of the running recording, whenever there are new ones to be seen. */
export function followWaveform(show: (levels: readonly number[]) => void): () => void {
  let shown = seenRecorder().waveformLevels;
  return followThrottledRecorder(() => {
    const { waveformLevels } = seenRecorder();
    if (waveformLevels === shown) return;
    shown = waveformLevels;
    show(shown);
  });
}
