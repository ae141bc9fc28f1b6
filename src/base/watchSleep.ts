import { isStillWanted } from './isStillWanted.ts';

/** How often it is noted that the device is awake. */
const intervalMs = 2000;

/**
 * Tells when the device has slept for so long that its user may be anywhere by now. Returns what ends the watch, with a
 * last look.
 */
export function watchSleep(onWake: () => void): () => void {
  let awakeAt = Date.now();
  function look(): void {
    const hasSlept = !isStillWanted('goOn', awakeAt);
    awakeAt = Date.now();
    if (hasSlept) onWake();
  }
  const timer = setInterval(look, intervalMs);
  return () => {
    clearInterval(timer);
    look();
  };
}
