import { isStillWanted } from './isStillWanted.ts';

/** How often the page records that the device is awake. */
const intervalMs = 2000;

/**
 * Calls `onWake` after the device has slept for a long time. Returns a function that checks once more and then stops
 * watching.
 */
export function watchSleep(onWake: () => void): () => void {
  let awakeAt = Date.now();
  function look(): void {
    const hasSlept = !isStillWanted('continue', awakeAt);
    awakeAt = Date.now();
    if (hasSlept) onWake();
  }
  const timer = setInterval(look, intervalMs);
  return () => {
    clearInterval(timer);
    look();
  };
}
