import { twoDigits } from '#i18n/twoDigits.ts';

/** A schedule that the form offers as a choice. Day 0 is Sunday. */
export type RoutineCronSchedule = { hour: number; minute: number } & (
  | { kind: 'daily' }
  | { kind: 'weekdays' }
  | { kind: 'weekly'; days: number[] }
);

const ascending = (one: number, other: number) => one - other;

const fieldsOf = (cron: string): string[] => cron.trim().split(/\s+/);

const numberUpTo = (most: number, field: string): number | undefined =>
  /^\d{1,2}$/.test(field) && Number(field) <= most ? Number(field) : undefined;

/** Returns the days in a field such as "1-3,5". Both 0 and 7 mean Sunday. */
function daysOf(field: string): number[] | undefined {
  const days = new Set<number>();
  for (const item of field.split(',')) {
    const [, from, to = from] = /^([0-7])(?:-([0-7]))?$/.exec(item) ?? [];
    if (!from || to! < from) return undefined;
    for (let day = Number(from); day <= Number(to); day += 1) days.add(day % 7);
  }
  return [...days].sort(ascending);
}

/** Returns the schedule for a cron expression, or undefined if it is a custom one. */
export function parseRoutineCron(cron: string): RoutineCronSchedule | undefined {
  const [minuteField = '', hourField = '', dayOfMonth, month, weekdays = '', ...rest] =
    fieldsOf(cron);
  const minute = numberUpTo(59, minuteField);
  const hour = numberUpTo(23, hourField);
  const isEveryDate = dayOfMonth === '*' && month === '*' && rest.length === 0;
  if (minute === undefined || hour === undefined || !isEveryDate) return undefined;
  if (weekdays === '*') return { kind: 'daily', hour, minute };
  const days = daysOf(weekdays);
  if (!days) return undefined;
  if (days.length === 7) return { kind: 'daily', hour, minute };
  if (days.join('') === '12345') return { kind: 'weekdays', hour, minute };
  return { kind: 'weekly', days, hour, minute };
}

export function formatRoutineCron(schedule: RoutineCronSchedule): string {
  const time = `${schedule.minute} ${schedule.hour} * *`;
  if (schedule.kind === 'daily') return `${time} *`;
  if (schedule.kind === 'weekdays') return `${time} 1-5`;
  if (schedule.days.length === 0) throw new Error('Weekly schedule needs at least one day');
  return `${time} ${[...new Set(schedule.days)].sort(ascending).join(',')}`;
}

/** Whether a custom cron expression may be saved. Its values are checked by the service. */
export const isValidCustomCron = (text: string): boolean =>
  text.length <= 128 &&
  text.trim().length >= 9 &&
  fieldsOf(text).length === 5 &&
  fieldsOf(text).every((field) => /^[\d*,/-]+$/.test(field));

/** "09:05" */
export const formatClockTime = (hour: number, minute: number): string =>
  `${twoDigits(hour)}:${twoDigits(minute)}`;
