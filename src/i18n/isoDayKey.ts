import type { DateValue } from './dateValue.ts';
import { twoDigits } from './twoDigits.ts';
import { wallClockParts } from './wallClockParts.ts';

/** The calendar day of an instant, as "2025-03-07"; the empty text when it cannot be read. */
export function isoDayKey(value: DateValue, timeZone?: string): string {
  const parts = wallClockParts(value, timeZone);
  if (!parts) return '';
  const year = String(parts.year).padStart(4, '0');
  return `${year}-${twoDigits(parts.month)}-${twoDigits(parts.day)}`;
}

/** Midnight on this device of the day that the key names. */
export function dateOfIsoDayKey(key: string): Date | undefined {
  const [year = NaN, month = NaN, day] = key.split('-').map(Number);
  const date = new Date(year, month - 1, day);
  return key && isoDayKey(date) === key ? date : undefined;
}
