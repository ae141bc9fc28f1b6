import { HttpError } from '../core/httpError.ts';

/** Returns a function that formats a time in milliseconds as a day in the time zone, such as "2026-03-05". */
export function dayFormatter(timeZone: string): (at: number) => string {
  try {
    const format = new Intl.DateTimeFormat('en-CA', { timeZone: timeZone || undefined });
    return (at) => format.format(at);
  } catch {
    throw new HttpError(400, 'INVALID_ARGUMENT', `There is no time zone ${timeZone}`);
  }
}
