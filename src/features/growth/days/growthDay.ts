const dayMs = 24 * 60 * 60 * 1000;
/** The programme counts its days there, eight hours ahead all year. */
export const growthTimeZone = 'Asia/Shanghai';
const aheadMs = 8 * 60 * 60 * 1000;

const keyOf = (time: number): string => new Date(time).toISOString().slice(0, 10);

/** The day of the growth programme at that time, as "2026-03-05". */
export const growthDayKey = (date: Date = new Date()): string => keyOf(date.getTime() + aheadMs);

/** So many days after the one that the key names. */
export const dayAfter = (key: string, days: number): string =>
  keyOf(Date.parse(key) + days * dayMs);

/** From 0 for Sunday. */
export const weekdayOf = (key: string): number => new Date(key).getUTCDay();
