import { readDate } from '#i18n/dateValue.ts';
import { formatShortDateTime, formatTimeOfDay } from '#i18n/dates.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { wallClockParts } from '#i18n/wallClockParts.ts';

/** An instant as the fields of a form hold it: "2026-03-05T09:00" on this device, or in that zone. */
export function toLocalTime(instant = '', timeZone?: string): string {
  const day = isoDayKey(instant, timeZone);
  return day && `${day}T${formatTimeOfDay(instant, { timeZone })}`;
}

/** The same as a user reads it, wherever its clocks are. */
export const sayLocalTime = (local: string): string =>
  formatShortDateTime(`${local}Z`, { timeZone: 'UTC' });

/** Whether what ends has not begun by then. One of the two may be open. */
export const endsBeforeStart = (start = '', end = ''): boolean =>
  Date.parse(end) < Date.parse(start);

/** When a clock in that zone shows a time. */
function instantIn(timeZone: string, local: string): Date | undefined {
  const wanted = readDate(`${local}Z`)?.getTime();
  if (wanted === undefined) return undefined;
  let instant = wanted;
  // The second look is for clocks that are changed between the two.
  for (const _look of [1, 2]) {
    const { year, month, day, hour, minute } = wallClockParts(instant, timeZone)!;
    instant += wanted - Date.UTC(year, month - 1, day, hour, minute);
  }
  return new Date(instant);
}

/** The instant that a form says. One that was not changed keeps its seconds; nothing for what is no time. */
export function fromLocalTime(
  local: string,
  loaded?: string,
  timeZone?: string,
): string | undefined {
  if (loaded && toLocalTime(loaded, timeZone) === local) return loaded;
  return (timeZone ? instantIn(timeZone, local) : readDate(local))?.toISOString();
}
