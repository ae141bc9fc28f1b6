import { formatClock } from '#i18n/formatClock.ts';

/** When a line begins, for a reader and for the machine. */
export function lineTime(startMs?: number): { label: string; dateTime: string } | undefined {
  if (startMs === undefined) return undefined;
  const seconds = Math.floor(Math.max(0, startMs) / 1000);
  return { label: formatClock(seconds), dateTime: `PT${seconds}S` };
}
