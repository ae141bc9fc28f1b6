import type { KeptRecording } from './keptRecording.ts';

/**
 * Returns a clock that continues the one of the last page. It counts milliseconds since the start of the recording,
 * including pauses and the time without a page. It never goes back, even if the device's clock is changed.
 */
export function continueElapsedClock({
  elapsedMs,
  elapsedClockTime,
  startedAt,
}: KeptRecording): () => number {
  const now = Date.now();
  const before =
    elapsedMs === undefined
      ? now - startedAt
      : elapsedMs + Math.max(0, now - (elapsedClockTime ?? now));
  const continuedAt = performance.now();
  return () => before + performance.now() - continuedAt;
}
