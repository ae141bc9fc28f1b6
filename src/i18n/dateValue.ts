/** A value that can be formatted as a date. A missing or invalid value becomes an empty text. */
export type DateValue = Date | string | number | null | undefined;

export interface DateOptions {
  /** The default is the time zone of the device. */
  timeZone?: string;
  now?: DateValue;
}

export function readDate(value: DateValue): Date | undefined {
  const date = new Date(value ?? NaN);
  return Number.isNaN(date.getTime()) ? undefined : date;
}
