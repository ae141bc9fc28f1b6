import { fromLocalTime } from '#features/schedules/page/localTime.ts';
import { formatShortDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';

interface EventTimesProps {
  /** As the fields of the form hold them. */
  times: readonly string[];
  /** Of the event. */
  timeZone: string;
}

/** Says by which clock a form goes, and what those at the event show, where they are others. */
export function EventTimes({ times, timeZone }: EventTimesProps) {
  const { t } = useTranslation();
  const instants = times.map((local) => fromLocalTime(local)).filter(Boolean);
  const timesIn = (zone?: string) =>
    instants.map((instant) => formatShortDateTime(instant, { timeZone: zone })).join(' – ');
  const there = timesIn(timeZone || undefined);
  if (there === timesIn()) return null;
  return (
    <p className="text-sm text-muted">
      {t('conference.manage.deviceTimes', { times: there, timeZone })}
    </p>
  );
}
