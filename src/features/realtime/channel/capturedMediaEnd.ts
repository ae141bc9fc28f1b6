import { running } from '#features/recorder/running.ts';

/** How much has been recorded, in whole milliseconds without the pauses. */
export function capturedMediaEndMs(): number {
  const { capture, clock } = running;
  if (capture.nativeMicrophone)
    return Math.round(clock.offsetMs + capture.nativeMicrophone.deliveredMs);
  if (capture.segmented) return Math.round(capture.segmented.mediaTimeMs());
  const { startedAtHighRes, pausedAtHighRes = performance.now(), offsetMs } = clock;
  return Math.round(offsetMs + pausedAtHighRes - (startedAtHighRes ?? pausedAtHighRes));
}
