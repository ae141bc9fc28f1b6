/*
 * Converts schedule input from the client's snake_case fields and time texts to the camelCase
 * fields and timestamps of a message.
 */
import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { dateTextToTimestamp } from '#transport/http/requestValues.ts';

/** What the user writes about an event. Times are ISO 8601. */
export interface ScheduleContentInput {
  title: string;
  notes?: string;
  start_at: string;
  end_at?: string;
  time_zone: string;
  location?: string;
}

/**
 * The name only serves the error text, for example "schedule start_at is required".
 */
function requireTime(text: string | undefined, name: string): Timestamp {
  const time = dateTextToTimestamp(text);
  if (!time) throw new Error(`schedule ${name} is required`);
  return time;
}

/**
 * Only the start must yield a time; an end that yields none is passed on without an error here.
 */
export const scheduleContent = (input: ScheduleContentInput) => ({
  title: input.title,
  notes: input.notes,
  startAt: requireTime(input.start_at, 'start_at'),
  endAt: dateTextToTimestamp(input.end_at),
  timeZone: input.time_zone,
  location: input.location,
});

/**
 * Without a list the result is empty. One reminder without a time makes the whole conversion
 * throw.
 */
export const scheduleReminders = (
  reminders: readonly { reminder_id?: string; remind_at: string }[] = [],
) =>
  reminders.map(({ reminder_id, remind_at }) => ({
    reminderId: reminder_id,
    remindAt: requireTime(remind_at, 'remind_at'),
  }));
