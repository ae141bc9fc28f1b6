/**
 * Returns the key of a day in the month calendar, such as "2026-0-9" for 9 January. The month is counted from 0.
 * Outside the calendar, use `isoDayKey`.
 */
export const dayKey = (date: Date): string =>
  `${date.getFullYear()}-${date.getMonth()}-${date.getDate()}`;

export const isToday = (date: Date): boolean => dayKey(date) === dayKey(new Date());
