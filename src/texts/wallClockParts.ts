/*
 * Reads a date as year, month, day, hour and minute in one time zone by having Intl format it and
 * picking the numbers out of the formatted parts.
 */
import { readDate, type DateValue } from './dateValue.ts';
import { deviceTimeZone } from './deviceTimeZone.ts';

export interface WallClockParts {
  year: number;
  /** From 1 to 12. */
  month: number;
  day: number;
  hour: number;
  minute: number;
}

/** What a calendar and a clock on the wall of that zone show at an instant. */
export function wallClockParts(
  value: DateValue,
  timeZone = deviceTimeZone(),
): WallClockParts | undefined {
  const date = readDate(value);
  if (!date) return undefined;
  // With h23, midnight comes out as hour 0 and not 24, so hours run from 0 to 23.
  const parts = new Intl.DateTimeFormat('en-US', {
    timeZone,
    hourCycle: 'h23',
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
  }).formatToParts(date);
  // Each name must be among the fields requested above, or find returns undefined and this throws.
  // Padding is lost: "07" becomes 7.
  const numberOf = (type: keyof WallClockParts) =>
    Number(parts.find((part) => part.type === type)!.value);
  return {
    year: numberOf('year'),
    month: numberOf('month'),
    day: numberOf('day'),
    hour: numberOf('hour'),
    minute: numberOf('minute'),
  };
}
