/** The programme counts its days there, eight hours ahead all year. */
export const growthTimeZone = 'Asia/Shanghai';
const aheadMs = 8 * 60 * 60 * 1000;

/** The day of the growth programme at that time, as "2026-03-05". */
export const growthDayKey = (date: Date = new Date()): string =>
  new Date(date.getTime() + aheadMs).toISOString().slice(0, 10);
