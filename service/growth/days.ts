import { dayMs } from '../core/days.ts';
import type { Store } from '../store.ts';

/** Shanghai is eight hours ahead, all year. */
const aheadMs = 8 * 60 * 60 * 1000;

/** The time of the growth programme, which tests can move. */
export const growthNow = ({ growthAheadMs = 0 }: Store) => new Date(Date.now() + growthAheadMs);

/** The programme counts its days in Shanghai: this one's number. */
export const dayNumber = (time: Date) => Math.floor((time.getTime() + aheadMs) / dayMs);

export const startOfDay = (day: number) => new Date(day * dayMs - aheadMs);

/** Moves it to so many days after today; all begin at noon, so that none ends while a test runs. */
export function moveGrowthClock(store: Store, days: number): Date {
  const noon = startOfDay(dayNumber(new Date()) + 0.5);
  store.growthNoonAheadMs ??= noon.getTime() - Date.now();
  store.growthAheadMs = store.growthNoonAheadMs + days * dayMs;
  return growthNow(store);
}

/** On how many days in a row something was done, up to today or yesterday. */
export function streakOf(days: Set<number>, today: number) {
  let last = days.has(today) ? today : today - 1;
  const end = last;
  while (days.has(last)) last -= 1;
  return end - last;
}
