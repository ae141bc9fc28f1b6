/*
 * Turns appointments and reminders with snake_case fields and times as text into objects with
 * camelCase fields and timestamps. A start or reminder time that yields no timestamp throws an
 * error, while an end may be missing.
 */
import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';
import type { ScheduleContent } from './schedule.ts';

function requireTime(text: string | undefined, name: string): Timestamp {
  const time = dateTextToTimestamp(text);
  if (!time) throw new Error(`schedule ${name} is required`);
  return time;
}

export const scheduleContent = (input: ScheduleContent) => ({
  title: input.title,
  notes: input.notes,
  startAt: requireTime(input.start_at, 'start_at'),
  endAt: dateTextToTimestamp(input.end_at),
  timeZone: input.time_zone,
  location: input.location,
});

/**
 * Without a list, the result is an empty array.
 */
export const scheduleReminders = (
  reminders: readonly { reminder_id?: string; remind_at: string }[] = [],
) =>
  reminders.map(({ reminder_id, remind_at }) => ({
    reminderId: reminder_id,
    remindAt: requireTime(remind_at, 'remind_at'),
  }));
