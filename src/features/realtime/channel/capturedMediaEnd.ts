import { running } from '#features/recorder/running.ts';

/** How much has been recorded, in whole milliseconds without the pauses. */
export function capturedMediaEndMs(): number {
  const { capture, clock } = running;
  if (capture.nativeMicrophone)
    return Math.round(clock.offsetMs + capture.nativeMicrophone.deliveredMs);
  if (capture.segmented) return Math.round(capture.segmented.mediaTimeMs());
  const { startedAt, pausedAt = Date.now(), offsetMs } = clock;
  return Math.round(offsetMs + (startedAt === undefined ? 0 : Math.max(0, pausedAt - startedAt)));
}
