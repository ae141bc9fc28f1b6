import { type KeyboardEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { dayKey, isToday } from './dayKey.ts';

interface DayKeys {
  /** Those that are shown. */
  days: readonly Date[];
  /** Where the keyboard arrives first. */
  chosen?: Date;
  /** Called with the first day of a month that has to be shown. */
  onMonthChange: (month: Date) => void;
}

/** How many days each arrow key goes on. */
const steps: Partial<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -7,
  ArrowDown: 7,
};

/** Makes the days of a calendar one stop for the Tab key, and leads from day to day with the arrows. */
export function useDayKeys({ days, chosen, onMonthChange }: DayKeys) {
  /** The day that had the focus last. */
  const [reached, setReached] = useState<string>();
  const isReached = (day: Date) => dayKey(day) === reached;
  const tabStop = days.find(isReached) ?? chosen ?? days.find(isToday) ?? days[0];

  function goOn(event: KeyboardEvent, day: Date): void {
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
    onFocus: () => setReached(dayKey(day)),
    onKeyDown: (event: KeyboardEvent) => goOn(event, day),
  });
}
