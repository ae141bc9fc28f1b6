/*
 * Checks the two pure functions behind the insight cards: how long to wait before the next recall
 * request, and which cards or status an answer gives. The rows call both functions directly, with
 * no timers or requests involved.
 */
import { expect, test } from 'vitest';
import type { RecentInsight } from '#features/profile/recentInsight.ts';
import type { TemporalRecall } from '#features/profile/temporalRecall.ts';
import { recallWait } from './recallWait.ts';
import { shownInsights } from './shownInsights.ts';

const recall = (state: TemporalRecall['state'], retry_after_seconds = 0): TemporalRecall => ({
  yearly: [],
  monthly: [],
  state,
  retry_after_seconds,
  warnings: [],
});

// A hint of 0 falls back to 5 seconds, and 600 is cut to 300. Count 24 still follows a 2-second
// hint, while 25 raises it to a minute.
test.each([
  [recall('refreshing'), 1, 5000],
  [recall('refreshing', 600), 1, 300_000],
  [recall('refreshing', 2), 24, 2000],
  [recall('refreshing', 2), 25, 60_000],
  [recall('ready'), 0, 60_000],
  [null, 0, 60_000],
])('after the response %j and %s requests, waits %s ms', (answer, preparing, wait) => {
  expect(recallWait(answer, preparing)).toBe(wait);
});

const missing = (state: string) => ({
  code: 'KG_PROFILE_OPTIONAL_DATA_MISSING',
  metadata: { component: 'recent_insights', state },
});

test.each([
  [[], 3, undefined],
  [[missing('rejected')], 0, 'empty'],
  [[missing('unavailable')], 0, 'unavailable'],
  [[{ code: 'PROFILE_INSIGHT_UNAVAILABLE', metadata: {} }], 0, 'unavailable'],
])('with the warnings %j, shows %s insights', (warnings, count, status) => {
  // Five cards exceed the limit of three, so the first row also covers the cut.
  const cards = Array.from({ length: 5 }, () => ({}) as RecentInsight);
  const shown = shownInsights({ cards, warnings });
  expect([shown.cards.length, shown.status]).toEqual([count, status]);
});
