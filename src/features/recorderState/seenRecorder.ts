import { createListeners } from '#base/listeners.ts';
import type { RecorderState } from './state.ts';
import { useRecorderStore } from './recorderStore.ts';

/** In milliseconds. A change waits this long for the next sound level, so that the page renders both at once. */
const patience = 300;
/** In milliseconds. If the user hasn't touched the device for so long, the level meter needs no fast updates. */
const attention = 10_000;

let seen = useRecorderStore.getState();
const followers = createListeners();
let waiting: ReturnType<typeof setTimeout> | undefined;
let touchedAt = -Infinity;

const noteTouch = () => void (touchedAt = performance.now());
for (const event of ['pointermove', 'pointerdown', 'keydown', 'wheel'])
  window.addEventListener(event, noteTouch, { passive: true, capture: true });

/** Whether the user may be watching the level meter. */
export const isWatched = (): boolean =>
  !document.hidden && performance.now() - touchedAt < attention;

function show(): void {
  clearTimeout(waiting);
  waiting = undefined;
  if (document.hidden) return;
  seen = useRecorderStore.getState();
  followers.tell();
}

useRecorderStore.subscribe((now, before) => {
  if (document.hidden) return;
  const isLevel = now.waveformLevels !== before.waveformLevels;
  if (now.phase !== 'recording' || (isLevel && isWatched())) show();
  else if (!isLevel) waiting ??= setTimeout(show, patience);
});
// Wait until another listener of this event has updated the clock.
document.addEventListener('visibilitychange', () => setTimeout(show));

/**
 * Returns the recorder's state as the page shows it. This state changes less often than the store, so that the page
 * renders less often.
 */
export const seenRecorder = (): RecorderState => seen;

export const followThrottledRecorder = followers.add;
