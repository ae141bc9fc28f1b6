/*
 * Checks the calculations behind the activity views without rendering them: the grid of weeks, the
 * weekly review, the durations and the time span. The tests pass a fixed day or time where the
 * code would otherwise use the current one, so the results don't depend on when they run.
 */
import { beforeEach, expect, test } from 'vitest';
import { setLanguage } from '#i18n/languages.ts';
import type { Moment } from '#models/moments/moment.ts';
import { activityGrid, fittingWeeks } from './activityGrid.ts';
import { dayRecords, timeSpan } from './dayRecords.ts';
import { lastWeeks } from './days.ts';
import type { ActivityDay, ActivityHeatmap } from './records.ts';
import { durationText } from './durationText.ts';
import { weeklyReview } from './weeklyReview.ts';

/**
 * A day with some activity. The defaults are enough where a test doesn't look at the amounts.
 */
const stats = (day: string, moment_count = 1, recording_seconds = 60) => ({
  day,
  moment_count,
  recording_seconds,
  intensity: 2,
});

// The expected durations are English texts, so the language is set before each test.
beforeEach(() => setLanguage('en'));

test('returns whole weeks, and marks the days after today', () => {
  const monday = '2026-03-09';
  const grid = activityGrid([stats(monday), stats('2026-03-01')], 2, monday);
  expect(grid.map((week) => week.monday)).toEqual(['2026-03-02', monday]);
  // March 1 is the Sunday before the first column, so its activity must not show up in the grid.
  expect(grid[0]!.days.every(({ intensity }) => intensity === 0)).toBe(true);
  expect(grid[1]!.days[0]).toMatchObject({ intensity: 2, isToday: true, isFuture: false });
  expect(grid[1]!.days.filter(({ isFuture }) => isFuture)).toHaveLength(6);
  expect(lastWeeks(2, monday)).toMatchObject({ start_day: '2026-03-02', end_day: monday });
});

test('names a month only in its first week', () => {
  // The four Mondays are March 23, March 30, April 6 and April 13. The month is taken from the
  // Monday and named where it differs from the column before.
  const months = activityGrid([], 4, '2026-04-15').map(({ month }) => month);
  expect(months).toEqual([3, undefined, 4, undefined]);
});

test.each([
  [0, 1],
  [860, 51],
  [2000, 52],
])('into a width of %i pixels, fits %i weeks', (width, weeks) => {
  // 860 pixels give (860 + 4) / 16.8, about 51.4, which is rounded down. A width of 0 is raised to
  // one week, and 2000 is cut to the maximum of 52.
  expect(fittingWeeks(width)).toBe(weeks);
});

const moment = (change: Partial<Moment>): Moment => ({ type: 'conversation', ...change }) as Moment;
/**
 * Has no time zone, so it is read as local time, and the day is March 9 wherever the test runs.
 */
const now = new Date('2026-03-09T12:00');
/**
 * The seven days start on March 3. The second moment has just a creation time and still counts;
 * the third is a day too early and must be left out.
 */
const moments = [
  moment({ occurred_at: '2026-03-09T08:00', duration_sec: 60, summary_run_id: 'run' }),
  moment({ created_at: '2026-03-03T08:00' }),
  moment({ occurred_at: '2026-03-02T08:00', duration_sec: 60 }),
];

test('compares the last seven days with the seven days before', () => {
  const days = [
    stats('2026-03-02', 1, 7200),
    stats('2026-03-03', 3, 0),
    stats('2026-03-09', 1, 3600),
  ];
  // March 3 and 9 add up to 3600 seconds and 4 moments. March 2 belongs to the week before with
  // 7200 seconds, so the change is -50 percent.
  expect(weeklyReview({ days } as ActivityHeatmap, moments, now)).toMatchObject({
    seconds: 3600,
    previousSeconds: 7200,
    change: -50,
    moments: 4,
    recordings: 1,
    summaries: 1,
    activeDays: 2,
  });
  // Without loaded moments, the recordings and summaries are unknown, not 0. The number of moments
  // still comes from the activity.
  expect(weeklyReview({ days } as ActivityHeatmap, [], now)).toMatchObject({
    moments: 4,
    recordings: undefined,
    summaries: undefined,
  });
  // Without the activity, the moments are counted from the list instead, and there is no week to
  // compare with.
  expect(weeklyReview(undefined, moments, now)).toMatchObject({ moments: 2, change: undefined });
});

test.each([
  [3660, '1 h 1 min'],
  [59, '1 min'],
  [29, '0 min'],
])('formats %i seconds as "%s"', (seconds, text) => {
  expect(durationText(seconds)).toBe(text);
});

test('shows the time from the first to the last record of a day', () => {
  // A record without a time sorts first but must not become the start of the span.
  const at = (time?: string) => ({ occurred_at: time && `2026-03-05T${time}` });
  const day = (...times: (string | undefined)[]) =>
    dayRecords({ moments: times.map(at), chats: [] } as unknown as ActivityDay);
  expect(timeSpan(day('17:30', undefined, '09:05'))).toBe('09:05 – 17:30');
  expect(timeSpan(day('09:05', '09:05'))).toBe('09:05');
  expect(timeSpan(day(undefined))).toBe('–');
});
