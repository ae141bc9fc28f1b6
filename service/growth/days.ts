import { dayMs } from '../core/days.ts';
import type { Store } from '../store.ts';

/** Shanghai is 8 hours ahead of UTC all year. */
const aheadMs = 8 * 60 * 60 * 1000;

/** Returns the current time of the growth programme. Tests can move it. */
export const growthNow = ({ growthAheadMs = 0 }: Store) => new Date(Date.now() + growthAheadMs);

/** Returns the number of a day. The days of the growth programme begin at midnight in Shanghai. */
export const dayNumber = (time: Date) => Math.floor((time.getTime() + aheadMs) / dayMs);

export const startOfDay = (day: number) => new Date(day * dayMs - aheadMs);

/**
 * Moves the growth programme's clock to noon of another day, relative to today. At noon, no day can end while a test
 * runs.
 */
export function moveGrowthClock(store: Store, days: number): Date {
  const noon = startOfDay(dayNumber(new Date()) + 0.5);
  store.growthNoonAheadMs ??= noon.getTime() - Date.now();
  store.growthAheadMs = store.growthNoonAheadMs + days * dayMs;
  return growthNow(store);
}

/** Returns on how many consecutive days something was done, up to today or yesterday. */
export function streakOf(days: Set<number>, today: number) {
  let last = days.has(today) ? today : today - 1;
  const end = last;
  while (days.has(last)) last -= 1;
  return end - last;
}
