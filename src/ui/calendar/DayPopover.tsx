import { type ReactElement, useState } from 'react';
import { Popover } from '#ui/base/Popover.tsx';
import { dayKey } from './dayKey.ts';
import { MonthCalendar } from './MonthCalendar.tsx';

interface DayPopoverProps {
  label: string;
  day?: Date;
  /** The day whose month the calendar shows first if no `day` is chosen. The default is today. */
  likelyDay?: Date;
  onSelect: (day: Date) => void;
  /** The button that opens the calendar. */
  children: ReactElement;
}

const noDays: ReadonlySet<string> = new Set();

/** Moves the focus into the calendar when it opens: to the chosen day, today or the first day of the month. */
function focusDay(event: Event): void {
  event.preventDefault();
  const calendar = event.currentTarget as HTMLElement;
  calendar.querySelector<HTMLElement>('.vl-cal-grid [tabindex="0"]')!.focus();
}

/** A button that opens a calendar. The calendar closes when the user chooses a day. */
export function DayPopover({ label, day, likelyDay, onSelect, children }: DayPopoverProps) {
  const [open, setOpen] = useState(false);
  const [month, setMonth] = useState(() => new Date());
  function toggle(opened: boolean): void {
    if (opened) setMonth(day ?? likelyDay ?? new Date());
    setOpen(opened);
  }
  return (
    <Popover.Root open={open} onOpenChange={toggle}>
      <Popover.Trigger asChild>{children}</Popover.Trigger>
      <Popover.Content aria-label={label} align="start" onOpenAutoFocus={focusDay}>
        <MonthCalendar
          embedded
          clearable={false}
          markedDays={noDays}
          selectedKey={day && dayKey(day)}
          viewMonth={month}
          onViewMonthChange={setMonth}
          onSelect={(chosen) => {
            onSelect(chosen);
            setOpen(false);
          }}
        />
      </Popover.Content>
    </Popover.Root>
  );
}
