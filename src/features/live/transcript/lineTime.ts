import { formatClock } from '#i18n/formatClock.ts';

/** Returns the time at which a line begins, as a text and as a value for `<time>`. */
export function lineTime(startMs?: number): { label: string; dateTime: string } | undefined {
  if (startMs === undefined) return undefined;
  const seconds = Math.floor(Math.max(0, startMs) / 1000);
  return { label: formatClock(seconds), dateTime: `PT${seconds}S` };
}
