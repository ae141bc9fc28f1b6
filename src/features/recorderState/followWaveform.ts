import { followThrottledRecorder, seenRecorder } from './seenRecorder.ts';

/**
 * Calls `show` with the levels of the running recording when the page should draw new ones. Returns a function that
 * stops this.
 */
export function followWaveform(show: (levels: readonly number[]) => void): () => void {
  let shown = seenRecorder().waveformLevels;
  return followThrottledRecorder(() => {
    const { waveformLevels } = seenRecorder();
    if (waveformLevels === shown) return;
    shown = waveformLevels;
    show(shown);
  });
}
