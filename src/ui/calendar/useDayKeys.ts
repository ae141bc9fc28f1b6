import { type KeyboardEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { dayKey, isToday } from './dayKey.ts';

interface DayKeys {
  /** The days that the calendar shows. */
  days: readonly Date[];
  /** The chosen day. The Tab key moves the focus to this day first. */
  chosen?: Date;
  /** Called with the first day of another month when an arrow key moves the focus there. */
  onMonthChange: (month: Date) => void;
}

/** How many days each arrow key moves the focus. */
const steps: Partial<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -7,
  ArrowDown: 7,
};

/** Lets the user move between the days of a calendar with the arrow keys. The Tab key reaches only one day. */
export function useDayKeys({ days, chosen, onMonthChange }: DayKeys) {
  /** The key of the day that had the focus last. */
  const [lastFocused, setLastFocused] = useState<string>();
  const hadFocus = (day: Date) => dayKey(day) === lastFocused;
  const tabStop = days.find(hadFocus) ?? chosen ?? days.find(isToday) ?? days[0];

  function moveFocus(event: KeyboardEvent, day: Date): void {
    const step = steps[event.key];
    if (!step) return;
    event.preventDefault();
    const grid = event.currentTarget.parentElement!;
    const next = new Date(day.getFullYear(), day.getMonth(), day.getDate() + step);
    const key = dayKey(next);
    if (!days.some((each) => dayKey(each) === key))
      flushSync(() => onMonthChange(new Date(next.getFullYear(), next.getMonth(), 1)));
    grid.querySelector<HTMLElement>(`[data-day="${key}"]`)?.focus();
  }

  return (day: Date) => ({
    'data-day': dayKey(day),
    tabIndex: day === tabStop ? 0 : -1,
    onFocus: () => setLastFocused(dayKey(day)),
    onKeyDown: (event: KeyboardEvent) => moveFocus(event, day),
  });
}
