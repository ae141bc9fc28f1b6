import type { ScheduleReminder } from '../schedule.ts';

type Identified = Pick<
  ScheduleReminder,
  'schedule_id' | 'reminder_id' | 'occurrence_id' | 'remind_at'
>;

/** Returns a key for a reminder at a certain time. If the reminder is moved, it gets another key and is shown again. */
export const scheduleReminderKey = ({
  schedule_id,
  reminder_id,
  occurrence_id,
  remind_at,
}: Identified): string => JSON.stringify([schedule_id, reminder_id, occurrence_id ?? remind_at]);
