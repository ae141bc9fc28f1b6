import { createListeners } from '#base/listeners.ts';
import type { RecorderState } from './state.ts';
import { useRecorderStore } from './recorderStore.ts';

/** A little longer than from one level of the sound to the next. */
const patience = 300;
/** So long after the last touch nobody watches the level closely any more. */
const attention = 10_000;

let seen = useRecorderStore.getState();
const followers = createListeners();
let waiting: ReturnType<typeof setTimeout> | undefined;
let touchedAt = -Infinity;

const noteTouch = () => void (touchedAt = performance.now());
for (const event of ['pointermove', 'pointerdown', 'keydown', 'wheel'])
  window.addEventListener(event, noteTouch, { passive: true, capture: true });

/** Whether somebody is there to see the level move. */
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
// By then the clock has been set right.
document.addEventListener('visibilitychange', () => setTimeout(show));

/**
 * The recorder as the page shows it. What changes all the time, such as the clock and the words, changes together with
 * the level of the sound, so that the page is drawn once for all of it. On a device that is left alone the level in turn
 * waits for them; and while the page is hidden, which recordings often are for hours, everything stays as it was.
 */
export const seenRecorder = (): RecorderState => seen;

export const followThrottledRecorder = followers.add;
