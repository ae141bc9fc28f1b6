import { currentLocale } from '#i18n/languages.ts';
import type { Translate } from '#i18n/texts.ts';

/**
 * Ordered from the largest unit to the smallest, because the first one that divides the lead
 * evenly is used: 120 gives 2 hours, but 90 gives 90 minutes. A lead of 7.5 matches none and falls
 * back to minutes.
 */
const units = [
  { unit: 'day', minutes: 1440 },
  { unit: 'hour', minutes: 60 },
  { unit: 'minute', minutes: 1 },
];

/** Formats the time between a reminder and the start, for example "2 hours before". */
export function reminderLeadLabel(lead: number, t: Translate): string {
  // Zero is divisible by 1440, so without this line it would be shown as zero days.
  if (lead === 0) return t('schedule.ui2.onTime');
  const { unit, minutes } = units.find((each) => lead % each.minutes === 0) ?? units.at(-1)!;
  const format = new Intl.NumberFormat(currentLocale(), {
    style: 'unit',
    unit,
    unitDisplay: 'long',
  });
  return t('schedule.ui2.before', { time: format.format(lead / minutes) });
}
