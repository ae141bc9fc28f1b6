import { useSyncExternalStore } from 'react';
import type { RecorderState } from './state.ts';
import { useRecorderStore } from './recorderStore.ts';

let seen = useRecorderStore.getState();

const lastSeen = (): RecorderState =>
  document.hidden ? seen : (seen = useRecorderStore.getState());

function follow(show: () => void): () => void {
  const forget = useRecorderStore.subscribe(show);
  document.addEventListener('visibilitychange', show);
  return () => {
    forget();
    document.removeEventListener('visibilitychange', show);
  };
}

/**
 * As `useRecorderStore`, for what changes all the time and is only looked at: while the page is hidden, which recordings
 * often are for hours, it stays as it was.
 */
export const useSeenRecorder = <Part>(select: (recorder: RecorderState) => Part): Part =>
  useSyncExternalStore(follow, () => select(lastSeen()));
