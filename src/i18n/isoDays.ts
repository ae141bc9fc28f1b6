const dayMs = 24 * 60 * 60 * 1000;

/** Adds days to a date such as "2026-03-05". Calculates in UTC, where every day has 24 hours. */
export const daysAfter = (day: string, days: number): string =>
  new Date(Date.parse(day) + days * dayMs).toISOString().slice(0, 10);

export const daysBetween = (day: string, later: string): number =>
  (Date.parse(later) - Date.parse(day)) / dayMs;

/** Returns a number from 0 for Sunday to 6 for Saturday. */
export const weekdayOf = (day: string): number => new Date(day).getUTCDay();

/** Returns the Monday of the same week. */
export const mondayOf = (day: string): string => daysAfter(day, -((weekdayOf(day) + 6) % 7));
