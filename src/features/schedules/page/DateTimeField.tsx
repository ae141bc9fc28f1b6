import { useState } from 'react';
import { formatDate } from '#i18n/dates.ts';
import { dateOfIsoDayKey, isoDayKey } from '#i18n/isoDayKey.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { DayPopover } from '#ui/calendar/DayPopover.tsx';
import { dayOfTime } from '#ui/calendar/deadline.ts';
import { Field } from '#ui/form/Field.tsx';
import { useFieldError } from '#ui/form/fieldError.ts';
import { TimeInput } from '#ui/form/TimeInput.tsx';
import { CalendarIcon, XIcon } from '#ui/icons/icons.ts';
import { toLocalTime } from './localTime.ts';
import { timeOnDay } from './offeredTimes.ts';

interface DateTimeFieldProps {
  name: string;
  label: string;
  /** A local time such as "2026-03-05T09:00", a day without a time such as "2026-03-05T", or an empty text. */
  value: string;
  error?: string;
  /** The time that is filled in when the user chooses a day first. */
  usualTime: string;
  /**
   * The local time or day that `value` should follow, such as the start of an appointment. If the user enters only a
   * time, a day is filled in.
   */
  from?: string;
  clearable?: boolean;
  required?: boolean;
  onFocus?: () => void;
  onChange: (value: string) => void;
}

const now = () => toLocalTime(new Date().toISOString());

/** Lets the user choose a day from a calendar, and enter a time beside it. */
export function DateTimeField({
  name,
  label,
  value,
  error: ownError,
  usualTime,
  from,
  clearable = false,
  required = false,
  onFocus,
  onChange,
}: DateTimeFieldProps) {
  const { t } = useTranslation();
  const { id, errorId, error, wiring } = useFieldError({}, ownError);
  const [day = '', time = ''] = value.split('T');
  const date = dateOfIsoDayKey(day);
  const dayText = date ? formatDate(date) : t('schedule.ui2.pickDate');

  /** The value whose day was filled in automatically, because the user has entered only a time. */
  const [valueWithAutomaticDay, setValueWithAutomaticDay] = useState('');
  const isDayChosen = day !== '' && value !== valueWithAutomaticDay;

  function changeTime(typed: string): void {
    if (!typed) return onChange(isDayChosen ? `${day}T` : '');
    const [dayBefore = isoDayKey(dayOfTime(typed))] = from?.split('T') ?? [];
    const next = `${isDayChosen ? day : dayBefore}T${typed}`;
    if (!isDayChosen) setValueWithAutomaticDay(next);
    onChange(next);
  }
  function chooseDay(date: Date): void {
    const chosen = isoDayKey(date);
    setValueWithAutomaticDay('');
    onChange(`${chosen}T${time || timeOnDay(chosen, usualTime, from ?? now())}`);
  }
  return (
    <Field id={id} errorId={errorId} label={label} error={error}>
      <div className="flex flex-wrap items-center gap-2" onFocus={onFocus}>
        <DayPopover
          label={label}
          day={date}
          likelyDay={dateOfIsoDayKey(from?.split('T')[0] ?? '')}
          onSelect={chooseDay}
        >
          <button
            type="button"
            aria-label={t('common.labelled', { label, value: dayText })}
            className={cn(
              'vl-input flex min-w-0 flex-1 basis-[8rem] items-center gap-2 text-start',
              !date && 'text-muted',
              error && !date && 'vl-input--invalid',
            )}
          >
            <CalendarIcon size={15} aria-hidden className="shrink-0 text-muted" />
            <span className="truncate">{dayText}</span>
          </button>
        </DayPopover>
        <TimeInput
          // A new key resets the input. Clearing the day also clears a time that is only partly typed.
          key={`${isDayChosen}`}
          {...wiring}
          id={id}
          name={name}
          required={required || day !== ''}
          className={cn(error && 'vl-input--invalid')}
          value={time}
          onChange={changeTime}
        />
        {clearable && value && (
          <IconButton
            className="vl-reach -ml-1 size-8 rounded-md text-faint hover:text-ink"
            aria-label={t('schedule.ui2.clearTime', { label })}
            onClick={() => onChange('')}
          >
            <XIcon size={15} />
          </IconButton>
        )}
      </div>
    </Field>
  );
}
