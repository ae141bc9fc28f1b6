import { useSyncExternalStore } from 'react';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { followClock } from './followClock.ts';

const today = (): string => isoDayKey(Date.now());

/** Calls back when a day begins by the clock of the device. Returns the unsubscribe. */
export function onNewDay(listener: () => void): () => void {
  let knownDay = today();
  return followClock(() => {
    const day = today();
    if (day === knownDay) return;
    knownDay = day;
    listener();
  });
}

/** The day by the clock of the device, as "2026-03-05". Whatever says "today" is drawn anew with it. */
export const useToday = (): string => useSyncExternalStore(followClock, today);
