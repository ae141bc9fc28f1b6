/*
 * Checks segment lookup and follow scrolling at the exact values where their results change.
 */
import { expect, test } from 'vitest';
import { activeSegmentAt } from './activeSegment.ts';
import { followScrollTop, needsFollowScroll } from './followScroll.ts';

test('finds the segment at a time, also during the silence after it', () => {
  const segments = [
    { segment_id: 'late', start_ms: 9000, text: 'Late' },
    { segment_id: 'early', start_ms: 1000, text: 'Early' },
    { segment_id: 'mute', start_ms: 5000, text: ' ' },
  ];
  // The blank segment at 5000 is skipped, so 'early' still counts at 8999.
  const heard = [999, 1000, 8999, 9000, 1e9, NaN].map((time) => activeSegmentAt(segments, time));
  expect(heard).toEqual([undefined, 'early', 'early', 'late', 'late', undefined]);
});

test('scrolls only when the target leaves the middle of the view', () => {
  const view = { top: 100, bottom: 1100 };
  const needed = (top: number) => needsFollowScroll({ top, bottom: top + 20 }, view);
  // The view is 1000 high, so the target's top may start at 260 and its bottom may reach 880,
  // which is a top of 860.
  expect([259, 260, 860, 861].map(needed)).toEqual([true, false, false, true]);
  // 500 + (900 - 100) - 280 = 1020.
  expect(followScrollTop({ scrollTop: 500, top: 100, height: 1000 }, 900)).toBe(1020);
});
