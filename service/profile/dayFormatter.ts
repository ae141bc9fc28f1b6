import { HttpError } from '../core/httpError.ts';

/** Tells the day of a time in a time zone, as "2026-03-05". Times are in milliseconds since the epoch. */
export function dayFormatter(timeZone: string): (at: number) => string {
  try {
    const format = new Intl.DateTimeFormat('en-CA', { timeZone: timeZone || undefined });
    return (at) => format.format(at);
  } catch {
    throw new HttpError(400, 'INVALID_ARGUMENT', `There is no time zone ${timeZone}`);
  }
}
