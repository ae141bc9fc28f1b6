import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { daysAfter, mondayOf } from '#i18n/isoDays.ts';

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
