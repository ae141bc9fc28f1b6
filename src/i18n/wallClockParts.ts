import { readDate, type DateValue } from './dateValue.ts';
import { shownTexts } from './tables.ts';

export interface WallClockParts {
  year: number;
  /** From 1 to 12. */
  month: number;
  day: number;
  hour: number;
  minute: number;
}

/** Returns date and time of day in the given time zone, or in that of the device. Undefined for an invalid value. */
export function wallClockParts(
  value: DateValue,
  timeZone = shownTexts.getState().timeZone,
): WallClockParts | undefined {
  const date = readDate(value);
  if (!date) return undefined;
  if (timeZone === undefined) return partsHere(date);
  try {
    return partsIn(date, timeZone);
  } catch {
    // The browser doesn't know this time zone. Use that of the device.
    return partsHere(date);
  }
}

const partsHere = (date: Date): WallClockParts => ({
  year: date.getFullYear(),
  month: date.getMonth() + 1,
  day: date.getDate(),
  hour: date.getHours(),
  minute: date.getMinutes(),
});

/** Creating a format is slow, and lists format a date in each row, so the formats are cached. */
const formats = new Map<string, Intl.DateTimeFormat>();

function makeFormat(timeZone: string): Intl.DateTimeFormat {
  const format = new Intl.DateTimeFormat('en-US', {
    timeZone,
    hourCycle: 'h23',
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
  });
  formats.set(timeZone, format);
  return format;
}

function partsIn(date: Date, timeZone: string): WallClockParts {
  const parts = (formats.get(timeZone) ?? makeFormat(timeZone)).formatToParts(date);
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
