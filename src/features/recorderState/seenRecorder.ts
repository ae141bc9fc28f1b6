import { createListeners } from '#base/listeners.ts';
import { currentTake } from './currentTake.ts';
import { useRecorderStore } from './recorderStore.ts';
import type { RecorderState } from './state.ts';
import { isWatched } from './userAttention.ts';

/** A change waits this long for the next sound level, so that the page renders both at once. */
const patienceMs = 300;

let seenState = useRecorderStore.getState();
const followers = createListeners();
let waiting: ReturnType<typeof setTimeout> | undefined;

function show(): void {
  clearTimeout(waiting);
  waiting = undefined;
  if (document.hidden) return;
  seenState = useRecorderStore.getState();
  followers.tell();
}

useRecorderStore.subscribe((now, before) => {
  if (document.hidden) return;
  const isLevel = now.waveformLevels !== before.waveformLevels;
  if (now.phase !== 'recording' || (isLevel && isWatched())) show();
  else if (!isLevel) waiting ??= setTimeout(show, patienceMs);
});
document.addEventListener('visibilitychange', () => {
  // The clock doesn't update the shown time while the page is hidden.
  if (!document.hidden) currentTake()?.clock.refresh();
  show();
});

/**
 * Returns the recorder's state as the page shows it. This state changes less often than the store, so that the page
 * renders less often.
 */
export const seenRecorder = (): RecorderState => seenState;

export const followThrottledRecorder = followers.add;
