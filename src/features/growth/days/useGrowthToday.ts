import { useEffect, useEffectEvent, useRef, useSyncExternalStore } from 'react';
import { followClock } from '#ui/environment/followClock.ts';
import { growthDayKey } from './growthDay.ts';

const today = () => growthDayKey();
const noSubscription = () => () => {};

/** Returns the current day of the growth program. Calls `onNewDay` when the next day begins. */
export function useGrowthToday(onNewDay: () => unknown, enabled = true): string {
  const day = useSyncExternalStore(enabled ? followClock : noSubscription, today);
  const knownDay = useRef(day);
  const notify = useEffectEvent(onNewDay);
  useEffect(() => {
    if (!enabled || knownDay.current === day) return;
    knownDay.current = day;
    notify();
  }, [enabled, day]);
  return day;
}
