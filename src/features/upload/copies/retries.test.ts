import { afterEach, expect, test, vi } from 'vitest';
import { isStuck, nextRetry, noRetry } from './retries.ts';

afterEach(() => vi.useRealTimers());

const failure = new Error('Refused');

/** How many seconds it takes until another way is tried, of an hour at most. */
function secondsToStuck(isAnswered: (second: number) => boolean, tryEvery?: number): number {
  vi.useFakeTimers({ toFake: ['Date'] });
  let retries: Parameters<typeof nextRetry>[0] = { ...noRetry };
  for (let second = 0; second < 3600; second += 1) {
    const isDue = (retries.nextRetryAt ?? 0) <= Date.now();
    if (isDue || (tryEvery && second % tryEvery === 0))
      retries = { ...retries, ...nextRetry(retries, failure, isAnswered(second)) };
    if (isStuck(retries)) return second;
    vi.advanceTimersByTime(1000);
  }
  return Infinity;
}

test('another way is tried after four minutes of answers, however often this one failed', () => {
  const always = () => true;
  expect(secondsToStuck(always)).toBe(254);
  expect(secondsToStuck(always, 1)).toBe(254);
});

test('the time in which nobody answers does not count', () => {
  expect(secondsToStuck(() => false)).toBe(Infinity);
  const silence = 1000;
  expect(secondsToStuck((second) => second >= silence)).toBeGreaterThan(silence + 240);
});
