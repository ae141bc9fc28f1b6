import { formatDayTitle } from '#i18n/dates.ts';
import { dateOfIsoDayKey } from '#i18n/isoDayKey.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToday } from '#ui/environment/newDay.ts';

/** Returns a function that formats the heading of a day. The headings change at midnight and with the language. */
export function useDayTitle(): (date: Date) => string {
  useTranslation();
  const today = useToday();
  return (date) => formatDayTitle(date, { now: dateOfIsoDayKey(today) });
}
