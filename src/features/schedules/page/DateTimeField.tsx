import { formatDate } from '#texts/dates.ts';
import { dateOfIsoDayKey, isoDayKey } from '#texts/isoDayKey.ts';
import { useTranslation } from '#texts/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { DayPopover } from '#ui/calendar/DayPopover.tsx';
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
  /** What a time gets that is chosen first; else today. */
  defaultDay?: string;
  clearable?: boolean;
  onChange: (value: string) => void;
}

/** A day from a calendar, and a time beside it. */
export function DateTimeField({
  name,
  label,
  value,
  error: ownError,
  defaultTime,
  defaultDay,
  clearable = false,
  onChange,
}: DateTimeFieldProps) {
  const { t } = useTranslation();
  const { id, errorId, error, wiring } = useFieldError({}, ownError);
  const [day = '', time = ''] = value.split('T');
  const date = dateOfIsoDayKey(day);
  const dayText = date ? formatDate(date) : t('schedule.ui2.pickDate');

  function changeTime(typed: string): void {
    if (typed) onChange(`${day || defaultDay || isoDayKey(new Date())}T${typed}`);
    else onChange(day && `${day}T`);
  }
  return (
    <Field id={id} errorId={errorId} label={label} error={error}>
      <div className="flex flex-wrap items-center gap-2">
        <DayPopover
          label={label}
          day={date}
          onSelect={(chosen) => onChange(`${isoDayKey(chosen)}T${time || defaultTime}`)}
        >
          <button
            type="button"
            aria-label={`${label}：${dayText}`}
            className={cn(
              'vl-input flex min-w-0 flex-1 basis-32 items-center gap-2 text-start',
              !date && 'text-muted',
              error && !date && 'vl-input--invalid',
            )}
          >
            <CalendarIcon size={15} aria-hidden className="shrink-0 text-muted" />
            <span className="truncate">{dayText}</span>
          </button>
        </DayPopover>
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
