import { formatShortDateTime } from '#i18n/dates.ts';
import type { DateValue } from '#i18n/dateValue.ts';
import { useTranslation } from '#i18n/texts.ts';

interface EventTimesProps {
  times: readonly DateValue[];
  /** Time zone of the event. */
  timeZone: string;
}

/** Shows times in the event's time zone, if that differs from the device's time zone. */
export function EventTimes({ times, timeZone }: EventTimesProps) {
  const { t } = useTranslation();
  const timesIn = (zone?: string) =>
    times
      .map((time) => formatShortDateTime(time, { timeZone: zone }))
      .filter(Boolean)
      .join(' – ');
  const there = timesIn(timeZone || undefined);
  if (there === timesIn()) return null;
  return (
    <p className="text-sm text-muted">{t('conference.deviceTimes', { times: there, timeZone })}</p>
  );
}
