import type { DateValue } from '#i18n/dateValue.ts';
import { formatShortDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';

interface EventTimesProps {
  times: readonly DateValue[];
  /** Of the event. */
  timeZone: string;
}

/** Says by which clock a page goes, and what those at the event show, where they are others. */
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
