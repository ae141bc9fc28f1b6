import { useId } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { TextField } from '#ui/form/TextField.tsx';

interface TimeZoneFieldProps {
  value: string;
  onChange: (timeZone: string) => void;
}

/** The suggestions in browsers that can't list the time zones. */
const usualZones = [
  'Asia/Shanghai',
  'Asia/Tokyo',
  'Europe/London',
  'Europe/Paris',
  'America/New_York',
  'America/Los_Angeles',
  'Australia/Sydney',
  'UTC',
];

const zoneOptions = (Intl.supportedValuesOf?.('timeZone') ?? usualZones).map((zone) => (
  <option key={zone}>{zone}</option>
));

/** Edits the name of a time zone. Suggests the names that the browser knows, but accepts any text. */
export function TimeZoneField({ value, onChange }: TimeZoneFieldProps) {
  const { t } = useTranslation();
  const listId = useId();
  return (
    <>
      <TextField
        list={listId}
        label={t('conference.manage.timeZone')}
        value={value}
        onChange={({ target }) => onChange(target.value)}
      />
      <datalist id={listId}>{zoneOptions}</datalist>
    </>
  );
}
