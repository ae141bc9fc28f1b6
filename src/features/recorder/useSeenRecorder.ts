import { useSyncExternalStore } from 'react';
import type { RecorderState } from './state.ts';
import { useRecorderStore } from './recorderStore.ts';

/** A little longer than from one level of the sound to the next. */
const patience = 300;

let seen = useRecorderStore.getState();
const followers = new Set<() => void>();
let waiting: ReturnType<typeof setTimeout> | undefined;

function show(): void {
  clearTimeout(waiting);
  waiting = undefined;
  if (document.hidden) return;
  seen = useRecorderStore.getState();
  for (const follow of followers) follow();
}

useRecorderStore.subscribe((now, before) => {
  const isHearing = now.recording && !now.paused && !now.stopping;
  if (!isHearing || now.waveformLevels !== before.waveformLevels) show();
  else waiting ??= setTimeout(show, patience);
});
document.addEventListener('visibilitychange', show);

function subscribe(follow: () => void): () => void {
  followers.add(follow);
  return () => void followers.delete(follow);
}

/**
 * As `useRecorderStore`, for what changes all the time and is only looked at. It changes together with the level of the
 * sound, so that the page is drawn once for all of it; and while the page is hidden, which recordings often are for
 * hours, it stays as it was.
 */
export const useSeenRecorder = <Part>(select: (recorder: RecorderState) => Part): Part =>
  useSyncExternalStore(subscribe, () => select(seen));
