import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { daysAfter, mondayOf } from '#i18n/isoDays.ts';

/** Returns a range of days, in the time zone of the device. */
const daysFrom = (first: string, last: string) => ({
  time_zone: deviceTimeZone(),
  start_day: first,
  end_day: last,
});

/** Returns a range of whole weeks, up to today. */
export const lastWeeks = (weeks: number, today = isoDayKey(new Date())) =>
  daysFrom(daysAfter(mondayOf(today), -7 * (weeks - 1)), today);

/** Returns a range of 14 days, so that the last seven can be compared with the seven before. */
export const lastTwoWeeks = (today = isoDayKey(new Date())) =>
  daysFrom(daysAfter(today, -13), today);
