import '#base/unbuilt.ts';

/** Shows the schedules that are due. */
export const ScheduleReminderNotice = (): null => null;
