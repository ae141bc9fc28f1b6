import { useCallback, useSyncExternalStore } from 'react';
import { followClock } from './followClock.ts';

/** Whether a time is over, told also to whoever has the page open when it comes. */
export const useIsPast = (time = ''): boolean =>
  useSyncExternalStore(
    followClock,
    useCallback(() => Date.parse(time) <= Date.now(), [time]),
  );
