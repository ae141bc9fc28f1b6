import { t } from '#i18n/texts.ts';

/** Formats a duration, for example "45 min" or "2 h 5 min". */
export function durationText(seconds: number): string {
  const minutes = Math.round(seconds / 60);
  return minutes < 60
    ? t('record.activity.durationMinutes', { minutes })
    : t('record.activity.durationHours', {
        hours: Math.floor(minutes / 60),
        minutes: minutes % 60,
      });
}
