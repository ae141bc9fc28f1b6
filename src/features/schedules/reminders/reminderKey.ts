import type { ScheduleReminder } from '../schedule.ts';

type Identified = Pick<
  ScheduleReminder,
  'schedule_id' | 'reminder_id' | 'occurrence_id' | 'remind_at'
>;

/** Names one reminder at one time: moved to another time, it is another one. */
export const scheduleReminderKey = ({
  schedule_id,
  reminder_id,
  occurrence_id,
  remind_at,
}: Identified): string => JSON.stringify([schedule_id, reminder_id, occurrence_id ?? remind_at]);
