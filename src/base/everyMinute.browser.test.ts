/*
 * Drives the shared timer with a fake clock and counts the calls. The beat number runs on through
 * the whole test, so each step depends on the earlier ones.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { everyMinute } from './everyMinute.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('calls all listeners at the same time, less often in a hidden page, and never without a network', () => {
  const heard: string[] = [];
  const stops = [everyMinute(() => heard.push('one')), everyMinute(() => heard.push('seldom'), 3)];
  vi.advanceTimersByTime(30_000);
  stops.push(everyMinute(() => heard.push('other')));
  vi.advanceTimersByTime(30_000);
  expect(heard).toEqual(['one', 'other']);

  // These are beats 2 and 3, and only 3 is divisible by the slow listener's interval.
  vi.advanceTimersByTime(120_000);
  expect(heard.filter((who) => who === 'seldom')).toHaveLength(1);

  const heardIn = (minutes: number) => {
    heard.length = 0;
    vi.advanceTimersByTime(minutes * 60_000);
    return heard.length;
  };
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  // Beats 4 to 13 contain two multiples of five, and each calls all three listeners, whatever
  // their own interval.
  expect(heardIn(10)).toBe(6);
  hidden.mockReturnValue(false);
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  expect(heardIn(10)).toBe(0);
  for (const stop of stops) stop();
  expect(vi.getTimerCount()).toBe(0);
});
