/*
 * Lets the user choose a day in a calendar popover and type a time beside it, and joins both into
 * one string. `DateTimeField` keeps no copy of the value: it splits `value` on each render and
 * reports a change through `onChange`, so the parent has to pass the new value back. `DayButton`
 * keeps just the state of its popover, namely whether it is open and which month it shows.
 */
import { useState } from 'react';
import { formatDate } from '#texts/dates.ts';
import { dateOfIsoDayKey, isoDayKey } from '#texts/isoDayKey.ts';
import { useTranslation } from '#texts/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Popover } from '#ui/base/Popover.tsx';
import { dayKey } from '#ui/calendar/dayKey.ts';
import { MonthCalendar } from '#ui/calendar/MonthCalendar.tsx';
import { Field } from '#ui/form/Field.tsx';
import { useFieldError } from '#ui/form/fieldError.ts';
import { CalendarIcon, XIcon } from '#ui/icons/icons.ts';

interface DateTimeFieldProps {
  name: string;
  label: string;
  /** "2026-03-05T09:00", its day with a "T" behind it, or nothing. */
  value: string;
  error?: string;
  /** What a day gets that is chosen first. */
  defaultTime: string;
  clearable?: boolean;
  /**
   * Gets the whole new value, in one of the forms that `value` allows.
   */
  onChange: (value: string) => void;
}

/**
 * Created once, so the calendar gets the same empty set on every render.
 */
const noDays: ReadonlySet<string> = new Set();

/** A day from a calendar, and a time beside it. */
export function DateTimeField({
  name,
  label,
  value,
  error: ownError,
  defaultTime,
  clearable = false,
  onChange,
}: DateTimeFieldProps) {
  const { t } = useTranslation();
  const { id, errorId, error, wiring } = useFieldError({}, ownError);
  // "2026-03-05T09:00" gives both parts, and "2026-03-05T" gives the day and an empty time. An
  // empty value has no "T", so the time is undefined and needs its default.
  const [day = '', time = ''] = value.split('T');
  const date = dateOfIsoDayKey(day);
  const dayText = date ? formatDate(date) : t('schedule.ui2.pickDate');

  // A time typed without a day gets today's date, so "09:00" alone never becomes the value.
  // Clearing the time of "2026-03-05T09:00" leaves "2026-03-05T", which keeps the chosen day. With
  // no day either, the value becomes empty.
  function changeTime(typed: string): void {
    if (typed) onChange(`${day || isoDayKey(new Date())}T${typed}`);
    else onChange(day && `${day}T`);
  }
  return (
    <Field id={id} errorId={errorId} label={label} error={error}>
      <div className="flex items-center gap-2">
        <DayButton
          label={`${label}：${dayText}`}
          dialogLabel={label}
          date={date}
          invalid={error !== undefined && !date}
          onSelect={(chosen) => onChange(`${isoDayKey(chosen)}T${time || defaultTime}`)}
        >
          {dayText}
        </DayButton>
        <input
          {...wiring}
          id={id}
          name={name}
          type="time"
          className={cn('vl-input w-auto shrink-0', error && 'vl-input--invalid')}
          value={time}
          onChange={({ target }) => changeTime(target.value)}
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

interface DayButtonProps {
  label: string;
  dialogLabel: string;
  date?: Date;
  /**
   * Set by the field when there is an error and no day yet. With a day chosen, the error marks the
   * time input alone.
   */
  invalid: boolean;
  onSelect: (day: Date) => void;
  children: string;
}

function DayButton({ label, dialogLabel, date, invalid, onSelect, children }: DayButtonProps) {
  const [open, setOpen] = useState(false);
  const [month, setMonth] = useState(() => date ?? new Date());
  function toggle(opened: boolean): void {
    // Goes back to the month of the chosen day, or to the current one. Otherwise the calendar
    // would reopen at the month last browsed, or miss a value changed from outside.
    if (opened) setMonth(date ?? new Date());
    setOpen(opened);
  }
  return (
    <Popover.Root open={open} onOpenChange={toggle}>
      <Popover.Trigger asChild>
        <button
          type="button"
          aria-label={label}
          className={cn(
            'vl-input flex min-w-0 flex-1 items-center gap-2 text-start',
            !date && 'text-muted',
            invalid && 'vl-input--invalid',
          )}
        >
          <CalendarIcon size={15} aria-hidden className="shrink-0 text-muted" />
          <span className="truncate">{children}</span>
        </button>
      </Popover.Trigger>
      <Popover.Content aria-label={dialogLabel} align="start" className="p-3">
        <MonthCalendar
          embedded
          clearable={false}
          markedDays={noDays}
          selectedKey={date && dayKey(date)}
          viewMonth={month}
          onViewMonthChange={setMonth}
          onSelect={(day) => {
            onSelect(day);
            // Choosing a day doesn't close the popover by itself, so it is closed here.
            setOpen(false);
          }}
        />
      </Popover.Content>
    </Popover.Root>
  );
}
