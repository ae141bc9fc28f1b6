import { expect, test, vi } from 'vitest';
import { formatElapsed } from './formatElapsed.ts';
import { createLoop } from './loop.ts';
import { liveSummarySteps, mockTimelineState } from './mockSteps.ts';

test('a scene adds up its steps, and lets go of the last point when it ends', () => {
  const state = (count: number) => mockTimelineState(count, liveSummarySteps);
  expect(state(0)).toMatchObject({ root: false, lines: 0, nodes: [0, 0, 0] });
  expect(state(10)).toEqual({
    root: true,
    lines: 3,
    sections: 3,
    nodes: [1, 1, 1],
    active: { section: 2, index: 0 },
    wrapped: false,
    recap: false,
  });
  expect(state(99)).toMatchObject({ active: undefined, wrapped: true, recap: true });
});

test('a loop goes on where it was paused, and begins again at its end', () => {
  vi.useFakeTimers();
  const seen: string[] = [];
  const beat = (at: number, name: string) => ({ at, run: () => void seen.push(name) });
  const loop = createLoop([beat(2, 'b'), beat(0, 'a')], 3);
  vi.advanceTimersByTime(5000);
  expect(seen).toEqual([]);
  loop.play();
  vi.advanceTimersByTime(1500);
  loop.pause();
  vi.advanceTimersByTime(5000);
  expect(seen).toEqual(['a']);
  loop.play();
  loop.play();
  vi.advanceTimersByTime(499);
  expect(seen).toEqual(['a']);
  vi.advanceTimersByTime(1002);
  expect(seen).toEqual(['a', 'b', 'a']);
  loop.pause();
  vi.useRealTimers();
});

test.each([
  [3708, '01:01:48'],
  [1450, '00:24:10'],
  [360_000, '100:00:00'],
])('%d seconds read %s', (seconds, text) => {
  expect(formatElapsed(seconds)).toBe(text);
});
