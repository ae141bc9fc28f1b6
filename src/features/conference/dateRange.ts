import { formatDate } from '#i18n/dates.ts';

interface ConferenceDates {
  starts_on?: string;
  ends_on?: string;
  time_zone?: string;
}

/** Returns the first and last day of a conference in its own time zone, or an empty string if they aren't set yet. */
export function conferenceDateRange({ starts_on, ends_on, time_zone }: ConferenceDates): string {
  const options = { timeZone: time_zone || undefined };
  const days = [formatDate(starts_on, options), formatDate(ends_on, options)];
  return [...new Set(days.filter(Boolean))].join(' – ');
}
