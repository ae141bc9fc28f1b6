/*
 * Checks how steps add up to the state of a scene, and how seconds become clock text.
 */
import { expect, test } from 'vitest';
import { formatElapsed } from './formatElapsed.ts';
import { liveSummarySteps, mockTimelineState } from './mockSteps.ts';

test('a scene adds up its steps, and has no active point when it ends', () => {
  const state = (count: number) => mockTimelineState(count, liveSummarySteps);
  expect(state(0)).toMatchObject({ root: false, lines: 0, nodes: [0, 0, 0] });
  // The tenth step adds the last point, just before the wrap step.
  expect(state(10)).toEqual({
    root: true,
    lines: 3,
    sections: 3,
    nodes: [1, 1, 1],
    active: { section: 2, index: 0 },
    wrapped: false,
    recap: false,
  });
  // A count beyond the twelve steps gives the final state.
  expect(state(99)).toMatchObject({ active: undefined, wrapped: true, recap: true });
});

// Hours don't roll over into days, so 360,000 seconds stay 100 hours.
test.each([
  [3708, '01:01:48'],
  [1450, '00:24:10'],
  [360_000, '100:00:00'],
])('formats %d seconds as %s', (seconds, text) => {
  expect(formatElapsed(seconds)).toBe(text);
});
