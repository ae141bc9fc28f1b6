import { isStillWanted } from '#base/isStillWanted.ts';

/** In milliseconds, how often it is noted that the device is awake. */
const interval = 2000;

/** Tells when the device has slept for so long that its user may be anywhere by now. Returns what ends the watch. */
export function watchSleep(onWake: () => void): () => void {
  let awakeAt = Date.now();
  const timer = setInterval(() => {
    const hasSlept = !isStillWanted('goOn', awakeAt);
    awakeAt = Date.now();
    if (hasSlept) onWake();
  }, interval);
  return () => clearInterval(timer);
}
