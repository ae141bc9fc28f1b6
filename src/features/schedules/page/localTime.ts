import { readDate } from '#i18n/dateValue.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';

/** Converts an ISO time for the fields of a form: "2026-03-05T09:00", in the time zone of the device. */
export function toLocalTime(instant = ''): string {
  const day = isoDayKey(instant);
  return day && `${day}T${formatTimeOfDay(instant)}`;
}

/** Whether the end is before the start. False if one of them is missing. */
export const endsBeforeStart = (start = '', end = ''): boolean =>
  Date.parse(end) < Date.parse(start);

/**
 * Converts a local time to an ISO time, or returns undefined if the text isn't a time. An unchanged time keeps the
 * seconds of `loaded`.
 */
export function fromLocalTime(local: string, loaded?: string): string | undefined {
  if (loaded && toLocalTime(loaded) === local) return loaded;
  return readDate(local)?.toISOString();
}
