import { deviceTimeZone } from '#texts/deviceTimeZone.ts';
import { isoDayKey } from '#texts/isoDayKey.ts';

const dayMs = 24 * 60 * 60 * 1000;

/** The day so many days after another, both as "2026-03-05". In UTC every day has 24 hours. */
export const daysAfter = (day: string, days: number): string =>
  new Date(Date.parse(day) + days * dayMs).toISOString().slice(0, 10);

export const mondayOf = (day: string): string =>
  daysAfter(day, -((new Date(day).getUTCDay() + 6) % 7));

/** From the first day to the last, by the clock of the device. */
const daysFrom = (first: string, last: string) => ({
  time_zone: deviceTimeZone(),
  start_day: first,
  end_day: last,
});

/** Whole weeks from a Monday on, the last one until today. */
export const lastWeeks = (weeks: number, today = isoDayKey(new Date())) =>
  daysFrom(daysAfter(mondayOf(today), -7 * (weeks - 1)), today);

/** The last seven days, and the seven before, to compare. */
export const lastTwoWeeks = (today = isoDayKey(new Date())) =>
  daysFrom(daysAfter(today, -13), today);
