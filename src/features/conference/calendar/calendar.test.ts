/*
 * Checks the date steps, the headings and the panel placement as plain functions with fixed input,
 * without rendering anything.
 */
import { beforeEach, expect, test } from 'vitest';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { setLanguage } from '#i18n/languages.ts';
import { type CalendarViewName, formatCalendarHeading, stepFrom } from './calendarDates.ts';
import { peekPlace, peekSide } from './peekPlacement.ts';

beforeEach(() => setLanguage('en'));

// The month cases start on a 31st, which February lacks, so they must stop at its last day instead
// of running into March.
test.each([
  ['month-grid', new Date(2026, 0, 31), 1, '2026-02-28'],
  ['month-grid', new Date(2026, 2, 31), -1, '2026-02-28'],
  ['week', new Date(2026, 11, 28), 1, '2027-01-04'],
  ['day', new Date(2026, 2, 1), -1, '2026-02-28'],
] as const)('moves the %s view from %s by %i to %s', (view, from, step, to) => {
  expect(isoDayKey(stepFrom(from, view, step))).toBe(to);
});

// The current date is fixed in 2026: a week within that year omits the year, while one that
// reaches into 2027 shows it on both ends.
test.each<[CalendarViewName, Date, string]>([
  ['month-grid', new Date(2026, 4, 6), 'May 2026'],
  ['day', new Date(2026, 4, 6), 'May 6, 2026'],
  ['week', new Date(2026, 4, 6), 'May 4 – May 10'],
  ['week', new Date(2026, 11, 30), 'Dec 28, 2026 – Jan 3, 2027'],
])('gives the %s view of %s the heading %s', (view, date, heading) => {
  expect(formatCalendarHeading(date, view, new Date(2026, 0, 1))).toBe(heading);
});

test('places the panel where there is room, inside the window', () => {
  const viewport = { width: 1000, height: 600 };
  const panel = { width: 300, height: 200 };
  const low = { top: 500, bottom: 540, left: 900 };
  // Below there are 600 - 540 - 8 - 12 = 40 pixels, too few for 200, and above there are 480.
  expect(peekSide(low, panel, viewport)).toBe('above');
  // `left` is held at 1000 - 12 - 300 = 688, and `top` is 500 - 8 - 200 = 292.
  expect(peekPlace(low, panel, viewport, 'above')).toEqual({ left: 688, top: 292, maxHeight: 576 });
  // This session is scrolled out at the top. The computed `top` of -298 is raised to the margin of
  // 12.
  expect(peekPlace({ top: -90, bottom: -50, left: 0 }, panel, viewport, 'above')).toEqual({
    left: 12,
    top: 12,
    maxHeight: 576,
  });
});
