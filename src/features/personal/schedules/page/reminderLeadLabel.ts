import type { Translate } from '#texts/texts.ts';

const hour = 60;
const day = 24 * hour;

/** How long before the start a reminder comes, in minutes given. */
export function reminderLeadLabel(minutes: number, t: Translate): string {
  if (minutes === 0) return t('schedule.ui2.onTime');
  if (minutes % day === 0) return t('schedule.ui2.daysBefore', { count: minutes / day });
  if (minutes % hour === 0) return t('schedule.ui2.hoursBefore', { count: minutes / hour });
  return t('schedule.ui2.minutesBefore', { count: minutes });
}
