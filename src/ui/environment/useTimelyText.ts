import { useSyncExternalStore } from 'react';
import { followClock } from './followClock.ts';

/** A text that tells of the time, written anew while the page stays open. */
export const useTimelyText = (write: () => string): string =>
  useSyncExternalStore(followClock, write);
