import { timestampFromDate } from '@bufbuild/protobuf/wkt';

export const dayMs = 24 * 60 * 60 * 1000;

/** Returns the time in the given number of days. A negative number means days in the past. */
export const inDays = (days: number) => timestampFromDate(new Date(Date.now() + days * dayMs));

/** Returns a time of day, the given number of days from now. Handles days on which the clocks change. */
export function clockIn(days: number, hour: number, minutes = 0): Date {
  const day = new Date();
  day.setDate(day.getDate() + days);
  return new Date(day.setHours(hour, minutes, 0, 0));
}

/** Converts an ISO time to a timestamp for messages. */
export const timestampOf = (iso: string) => timestampFromDate(new Date(iso));
