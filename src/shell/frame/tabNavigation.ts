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

/** Tells of every change between tabs. Returns the unsubscribe. */
export const onTabNavigation = changes.add;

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
      if (to) changes.tell({ from, to });
      return done;
    },
    [navigate, from],
  );
}
