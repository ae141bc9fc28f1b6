import { type Timestamp, timestampFromDate, timestampMs } from '@bufbuild/protobuf/wkt';

export const dayMs = 24 * 60 * 60 * 1000;

/** The time in so many days; below zero, so many days ago. */
export const inDays = (days: number) => timestampFromDate(new Date(Date.now() + days * dayMs));

/** That time of the day, so many days from now. A day on which the clocks change is shorter or longer than others. */
export function clockIn(days: number, hour: number, minutes = 0): Date {
  const day = new Date();
  day.setDate(day.getDate() + days);
  return new Date(day.setHours(hour, minutes, 0, 0));
}

/** A time that is kept as text, for a message. */
export const timestampOf = (iso: string) => timestampFromDate(new Date(iso));

interface Span {
  from?: Timestamp;
  /** No longer part of it. */
  to?: Timestamp;
}

/** Whether something happened in the span, either end of which may be open. */
export const isWithin = ({ from, to }: Span, time?: Timestamp) =>
  (!from || (time && timestampMs(time) >= timestampMs(from))) &&
  (!to || (time && timestampMs(time) < timestampMs(to)));
