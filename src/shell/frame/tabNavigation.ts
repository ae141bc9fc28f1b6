import { useCallback } from 'react';
import { useNavigate, type To } from 'react-router';
import { createListeners } from '#base/listeners.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useCurrentPath } from '#routing/navigation.ts';

export interface TabChange {
  from: string;
  to: string;
}

const changes = createListeners<[change: TabChange]>();

/** Calls the listener whenever the user changes the tab. Returns a function that removes the listener. */
export const onTabNavigation = changes.add;

/**
 * Returns a function that opens a tab. The tab replaces the current entry in the browser's history, so that Back
 * doesn't go through all tabs.
 */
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
      if (to) changes.tell({ from, to });
      return done;
    },
    [navigate, from],
  );
}
