/*
 * Reads hour and minute as a clock in the given zone shows them, and pads both to two digits.
 */
import type { DateOptions, DateValue } from './dateValue.ts';
import { twoDigits } from './twoDigits.ts';
import { wallClockParts } from './wallClockParts.ts';

/** "09:05" */
export function formatTimeOfDay(value: DateValue, { timeZone }: DateOptions = {}): string {
  const parts = wallClockParts(value, timeZone);
  return parts ? `${twoDigits(parts.hour)}:${twoDigits(parts.minute)}` : '';
}
