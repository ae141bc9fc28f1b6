import type { DateValue } from './dateValue.ts';
import { twoDigits } from './twoDigits.ts';
import { wallClockParts } from './wallClockParts.ts';

/** Returns the calendar day of a time, for example "2025-03-07". Returns an empty text if the value is invalid. */
export function isoDayKey(value: DateValue, timeZone?: string): string {
  const parts = wallClockParts(value, timeZone);
  if (!parts) return '';
  const year = String(parts.year).padStart(4, '0');
  return `${year}-${twoDigits(parts.month)}-${twoDigits(parts.day)}`;
}

/** Returns midnight of the given day in the time zone of the device. */
export function dateOfIsoDayKey(key: string): Date | undefined {
  const [year = NaN, month = NaN, day] = key.split('-').map(Number);
  const date = new Date(year, month - 1, day);
  return key && isoDayKey(date) === key ? date : undefined;
}
