import { useSyncExternalStore } from 'react';
import { followClock } from './followClock.ts';

/** Returns a text that depends on the current time, and updates this text while the page is open. */
export const useTimelyText = (write: () => string): string =>
  useSyncExternalStore(followClock, write);
