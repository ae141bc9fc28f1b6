import { readDate } from '#texts/dateValue.ts';
import { formatTimeOfDay } from '#texts/dates.ts';
import { isoDayKey } from '#texts/isoDayKey.ts';

/** An instant as the fields of a form hold it: "2026-03-05T09:00" on this device. */
export function toLocalTime(instant = ''): string {
  const day = isoDayKey(instant);
  return day && `${day}T${formatTimeOfDay(instant)}`;
}

/** The instant that a form says. One that was not changed keeps its seconds; nothing for what is no time. */
export const fromLocalTime = (local: string, loaded?: string): string | undefined =>
  loaded && toLocalTime(loaded) === local ? loaded : readDate(local)?.toISOString();
