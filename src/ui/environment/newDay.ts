import { useSyncExternalStore } from 'react';
import { createListeners } from '#base/listeners.ts';
import { isoDayKey } from '#texts/isoDayKey.ts';
import { onReturn } from './onReturn.ts';

const lookEvery = 30_000;

const today = (): string => isoDayKey(Date.now());
const days = createListeners();
let knownDay = '';

function look(): void {
  const day = today();
  if (day === knownDay) return;
  knownDay = day;
  days.tell();
}

/** Calls back when a day begins by the clock of the device. Returns the unsubscribe. */
export function onNewDay(listener: () => void): () => void {
  if (!knownDay) {
    knownDay = today();
    // A timer for midnight would stand still while the computer sleeps.
    setInterval(look, lookEvery);
    onReturn(look, new AbortController().signal);
  }
  return days.add(listener);
}

/** The day by the clock of the device, as "2026-03-05". Whatever says "today" is drawn anew with it. */
export const useToday = (): string => useSyncExternalStore(onNewDay, today);
