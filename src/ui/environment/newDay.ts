import { useSyncExternalStore } from 'react';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { followClock } from './followClock.ts';

const today = (): string => isoDayKey(Date.now());

/**
 * Calls the listener when a new day begins in the time zone of the device. Returns a function that removes the
 * listener.
 */
export function onNewDay(listener: () => void): () => void {
  let knownDay = today();
  return followClock(() => {
    const day = today();
    if (day === knownDay) return;
    knownDay = day;
    listener();
  });
}

/**
 * Returns the current day in the time zone of the device, such as "2026-03-05". The component renders again when a new
 * day begins, so that words like "today" stay correct.
 */
export const useToday = (): string => useSyncExternalStore(followClock, today);
