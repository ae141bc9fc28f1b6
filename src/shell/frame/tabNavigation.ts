import { useCallback } from 'react';
import { useNavigate, type To } from 'react-router';
import { isRecordingUnderWay } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { useCurrentPath } from '#routing/navigation.ts';

export interface TabChange {
  from: string;
  to: string;
}

const listeners = new Set<(change: TabChange) => void>();

/** Tells of every change between tabs. Gives the removal. */
export function onTabNavigation(listener: (change: TabChange) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Goes to a tab in place of the current entry, so that changing tabs piles up no history. */
export function useTabNavigation() {
  const navigate = useNavigate();
  const from = useCurrentPath();
  return useCallback(
    (target: To, { flushSync = false } = {}) => {
      if (target === from) return undefined;
      const done = navigate(target, {
        replace: true,
        flushSync: flushSync || isRecordingUnderWay(useRecorderStore.getState()),
      });
      const to = typeof target === 'string' ? target : target.pathname;
      if (to) for (const listener of listeners) listener({ from, to });
      return done;
    },
    [navigate, from],
  );
}
