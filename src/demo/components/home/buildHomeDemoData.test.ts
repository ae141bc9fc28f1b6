/*
 * Pins the totals of the sample data. They hold on any date, because the intensities depend on a
 * day's position in the list and not on the calendar.
 */
import { expect, test } from 'vitest';
import { weeklyReview } from '#features/profilePage/activity/weeklyReview.ts';
import { buildHomeDemoData } from './buildHomeDemoData.ts';

test('the sample data contains five moments from the last seven days', () => {
  const { heatmap, moments } = buildHomeDemoData();
  expect(heatmap).toMatchObject({ active_days: 109, total_recording_seconds: 114_240 });
  expect(weeklyReview(heatmap, moments).moments).toBe(5);
});
