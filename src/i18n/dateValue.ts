/** What the date texts take. A missing or unreadable value gives the empty text. */
export type DateValue = Date | string | number | null | undefined;

export interface DateOptions {
  /** Else the zone of the device. */
  timeZone?: string;
  now?: DateValue;
}

export function readDate(value: DateValue): Date | undefined {
  const date = new Date(value ?? NaN);
  return Number.isNaN(date.getTime()) ? undefined : date;
}
