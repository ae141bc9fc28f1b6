/*
 * Tests the month calendar alone with mock listeners, then inside `DayPopover` by keyboard. The
 * language is set before each test because the buttons are found by their English names.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import { setLanguage } from '#i18n/languages.ts';
import { DayPopover } from './DayPopover.tsx';
import { MonthCalendar } from './MonthCalendar.tsx';

beforeEach(async () => {
  await setLanguage('en');
});

test.each([
  { clearable: true, cleared: 1 },
  { clearable: false, cleared: 0 },
])('lets the user clear the chosen day: $clearable', async ({ clearable, cleared }) => {
  const [onSelect, onClear, onViewMonthChange] = [vi.fn(), vi.fn(), vi.fn()];
  const listeners = { onSelect, onClear, onViewMonthChange };
  // Months in day keys count from zero, so `2026-0-9` is January 9.
  renderElement(
    <MonthCalendar
      markedDays={new Set(['2026-0-9'])}
      selectedKey="2026-0-7"
      viewMonth={new Date(2026, 0, 31)}
      clearable={clearable}
      {...listeners}
    />,
  );
  const day = (name: string) => page.getByRole('button', { name, exact: true });
  const seventh = day('Wed, Jan 7, 2026');
  await expect.element(seventh).toHaveAttribute('aria-pressed', 'true');
  await seventh.click();
  // The mocks change no props, so January 7 stays selected. Clicking it clears only if `clearable`
  // is true; otherwise the click goes to `onSelect`.
  expect(onClear).toHaveBeenCalledTimes(cleared);
  await day('Fri, Jan 9, 2026').click();
  expect(onSelect).toHaveBeenLastCalledWith(new Date(2026, 0, 9));
  await page.getByRole('button', { name: 'Next month' }).click();
  // The view month is given as January 31. Merely raising its month would overflow to March 3, so
  // the first day of February is expected.
  expect(onViewMonthChange).toHaveBeenLastCalledWith(new Date(2026, 1, 1));
  expect(page.getByRole('button', { name: 'Clear date' }).elements()).toHaveLength(cleared);
});

test('lets the user choose a day by keyboard, also in the next month', async () => {
  const onSelect = vi.fn();
  renderElement(
    <DayPopover label="Starts" day={new Date(2026, 0, 24)} onSelect={onSelect}>
      <button>Choose</button>
    </DayPopover>,
  );
  // Tab reaches the trigger and Enter opens the popover, which moves the focus to the chosen day.
  await userEvent.keyboard('{Tab}{Enter}');
  const day = (name: string) => page.getByRole('button', { name });
  await expect.element(day('Jan 24, 2026')).toHaveFocus();
  // Down adds a week, from January 24 to 31, and Right then crosses into February.
  await userEvent.keyboard('{ArrowDown}{ArrowRight}');
  await expect.element(day('Feb 1, 2026')).toHaveFocus();
  // The Tab key skips all other days of the month.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  await expect.element(day('Next month')).toHaveFocus();
  // Tab returns to February 1, Left goes back to January 31, and Enter chooses it.
  await userEvent.keyboard('{Tab}{ArrowLeft}{Enter}');
  expect(onSelect).toHaveBeenCalledWith(new Date(2026, 0, 31));
});
