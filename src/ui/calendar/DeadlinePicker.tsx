import { dateText } from '#i18n/dates.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { twoDigits } from '#i18n/twoDigits.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { CalendarIcon, ClockIcon, XIcon } from '#ui/icons/icons.ts';
import { DayPopover } from './DayPopover.tsx';
import { dayOfTime, dueOn, timeOfDay } from './deadline.ts';

interface DeadlinePickerProps {
  /** In the format of the service. */
  value?: string;
  disabled?: boolean;
  /** The accessible name, where a visible one stands beside the picker. Without it, the picker has a title. */
  label?: string;
  onChange: (value?: string) => void;
}

const usualTime = '18:00';
const halfHours = Array.from(
  { length: 48 },
  (_, half) => `${twoDigits(half >> 1)}:${half % 2 ? '30' : '00'}`,
);

/** The half hours of a day, and with them a time that is none. */
const timesWith = (time: string) => [...new Set([...halfHours, time])].sort();

const toMiddle = (item: HTMLElement | null) => item?.scrollIntoView({ block: 'center' });

/** Until when something is to be done: a day and a time by the clock of the device, or neither. */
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
          <DropdownMenu.Trigger asChild>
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
