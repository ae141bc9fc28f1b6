/** Names a day of the month calendar: year, month counted from 0, day. Everywhere else a day is an `isoDayKey`. */
export const dayKey = (date: Date): string =>
  `${date.getFullYear()}-${date.getMonth()}-${date.getDate()}`;

export const isToday = (date: Date): boolean => dayKey(date) === dayKey(new Date());
