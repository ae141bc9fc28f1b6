import { dateText } from '#i18n/dates.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { useTranslation } from '#i18n/texts.ts';
import { twoDigits } from '#i18n/twoDigits.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { CalendarIcon, ClockIcon, XIcon } from '#ui/icons/icons.ts';
import { DayPopover } from './DayPopover.tsx';
import { dayOfTime, dueOn, timeOfDay } from './deadline.ts';

interface DeadlinePickerProps {
  /** The deadline as an ISO string. */
  value?: string;
  disabled?: boolean;
  /**
   * The accessible name, for pickers that already have a visible title beside them. Without `label`, the picker shows
   * its own title.
   */
  label?: string;
  onChange: (value?: string) => void;
}

const usualTime = '18:00';
const halfHours = Array.from(
  { length: 48 },
  (_, half) => `${twoDigits(half >> 1)}:${half % 2 ? '30' : '00'}`,
);

/** Returns all half hours of a day, and the given time if it lies between them. */
const timesWith = (time: string) => [...new Set([...halfHours, time])].sort();

const toMiddle = (item: HTMLElement | null) => item?.scrollIntoView({ block: 'center' });

/** Lets the user choose the day and time of a deadline, in the time zone of the device, or remove both. */
export function DeadlinePicker({ value, disabled = false, label, onChange }: DeadlinePickerProps) {
  const { t } = useTranslation();
  const chosen = value ? new Date(value) : undefined;
  const time = chosen ? formatTimeOfDay(chosen) : usualTime;

  return (
    <fieldset aria-label={label}>
      {!label && <legend className="vl-label mb-1.5">{t('profile.deadline')}</legend>}
      <div className="flex flex-wrap items-center gap-2">
        <DayPopover
          label={t('todos.dueDate')}
          day={chosen}
          onSelect={(day) => onChange(dueOn(day, time))}
        >
          <Button variant="outline" disabled={disabled}>
            <CalendarIcon size={15} />
            {chosen ? dateText(chosen, ['year']) : t('todos.dueDate')}
          </Button>
        </DayPopover>
        <DropdownMenu.Root>
          <DropdownMenu.Trigger>
            <Button variant="outline" disabled={disabled}>
              <ClockIcon size={15} />
              {chosen ? time : t('todos.dueTime')}
            </Button>
          </DropdownMenu.Trigger>
          <DropdownMenu.Content className="max-h-56 min-w-28">
            <DropdownMenu.RadioGroup
              value={chosen && time}
              onValueChange={(picked) => onChange(timeOfDay(chosen ?? dayOfTime(picked), picked))}
            >
              {timesWith(time).map((slot) => (
                <DropdownMenu.RadioItem
                  key={slot}
                  ref={slot === time ? toMiddle : undefined}
                  value={slot}
                  mark="check"
                >
                  {slot}
                </DropdownMenu.RadioItem>
              ))}
            </DropdownMenu.RadioGroup>
          </DropdownMenu.Content>
        </DropdownMenu.Root>
        {value && (
          <Button
            variant="ghost"
            size="icon-sm"
            aria-label={t('todos.clearDue')}
            disabled={disabled}
            onClick={() => onChange()}
          >
            <XIcon size={15} />
          </Button>
        )}
      </div>
    </fieldset>
  );
}
