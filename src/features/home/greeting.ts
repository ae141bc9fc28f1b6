/*
 * Provides the greeting for the time of day and the heading for today's date, both from the
 * device's clock.
 */
import { formatDayHeading } from '#i18n/dates.ts';
import { t } from '#i18n/texts.ts';

/**
 * Each limit belongs to the later greeting: 4:59 is night, 5:00 is morning, and 18:00 is evening.
 */
export function greetingForHour(): string {
  const hour = new Date().getHours();
  if (hour < 5) return t('record.greeting.night');
  if (hour < 11) return t('record.greeting.morning');
  if (hour < 13) return t('record.greeting.noon');
  if (hour < 18) return t('record.greeting.afternoon');
  return t('record.greeting.evening');
}

/**
 * An empty or absent name gives the plain greeting.
 */
export const greetingFor = (name = ''): string =>
  name ? t('record.greetingWithName', { greeting: greetingForHour(), name }) : greetingForHour();

export const todayLabel = (): string => formatDayHeading(new Date());
