import { readDate } from '#i18n/dateValue.ts';
import { formatShortDateTime } from '#i18n/dates.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';

/** An instant as the fields of a form hold it: "2026-03-05T09:00" on this device. */
export function toLocalTime(instant = ''): string {
  const day = isoDayKey(instant);
  return day && `${day}T${formatTimeOfDay(instant)}`;
}

/** The same as a user reads it, wherever its clocks are. */
export const sayLocalTime = (local: string): string =>
  formatShortDateTime(`${local}Z`, { timeZone: 'UTC' });

/** Whether what ends has not begun by then. One of the two may be open. */
export const endsBeforeStart = (start = '', end = ''): boolean =>
  Date.parse(end) < Date.parse(start);

/** The instant that a form says. One that was not changed keeps its seconds; nothing for what is no time. */
export function fromLocalTime(local: string, loaded?: string): string | undefined {
  if (loaded && toLocalTime(loaded) === local) return loaded;
  return readDate(local)?.toISOString();
}
