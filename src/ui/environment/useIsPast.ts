import { useCallback, useSyncExternalStore } from 'react';
import { followClock } from './followClock.ts';

/** Whether a time has passed. The component renders again when this changes. */
export const useIsPast = (time = ''): boolean =>
  useSyncExternalStore(
    followClock,
    useCallback(() => Date.parse(time) <= Date.now(), [time]),
  );
