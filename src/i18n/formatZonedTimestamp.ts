import { dateText, type DateField } from './dates.ts';
import { readDate, type DateValue } from './dateValue.ts';
import { userOffsetAt, zoneOf } from './userOffsetAt.ts';
import { wallClockParts } from './wallClockParts.ts';

const written = /^(\d{4})-(\d{2})-(\d{2})T(\d{2}:\d{2})(?::\d{2}(?:\.\d+)?)?(Z|[+-]\d{2}:\d{2})$/;

/**
 * Shows a timestamp in its own time zone, and adds the offset if the user's offset differs. Returns undefined for a
 * text in another format.
 */
export function formatZonedTimestamp(
  timestamp: string,
  now: DateValue = Date.now(),
): string | undefined {
  const instant = readDate(timestamp);
  const [, year, month, day, time, zone] = written.exec(timestamp) ?? [];
  if (!instant || !year) return undefined;

  const fields: DateField[] = ['weekday'];
  if (wallClockParts(now)?.year !== Number(year)) fields.push('year');
  const date = dateText(Date.UTC(Number(year), Number(month) - 1, Number(day)), fields, 'UTC');
  const offset = zone === 'Z' ? '+00:00' : zone!;
  if (offset === userOffsetAt(instant)) return `${date} ${time}`;
  return `${date} ${time} (${zoneOf(offset)})`;
}
