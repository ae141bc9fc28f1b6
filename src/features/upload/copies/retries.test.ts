/*
 * Simulates an upload that keeps failing, second by second for up to an hour, and checks when
 * `isStuck` first holds. Only `Date` is faked, so real time doesn't matter.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { isStuck, countFailedRequest, noFailures } from './retries.ts';

afterEach(() => vi.useRealTimers());

const failure = new Error('Refused');

/** Returns after how many seconds the upload counts as stuck, or `Infinity` if that takes more than an hour. */
function secondsToStuck(isAnswered: (second: number) => boolean, tryEvery?: number): number {
  vi.useFakeTimers({ toFake: ['Date'] });
  let retries: Parameters<typeof countFailedRequest>[0] = { ...noFailures };
  for (let second = 0; second < 3600; second += 1) {
    const isDue = (retries.nextRetryAt ?? 0) <= Date.now();
    // With `tryEvery`, attempts are also made before they are due. `countFailure` ignores those.
    if (isDue || (tryEvery && second % tryEvery === 0))
      retries = { ...retries, ...countFailedRequest(retries, failure, isAnswered(second)) };
    if (isStuck(retries)) return second;
    vi.advanceTimersByTime(1000);
  }
  return Infinity;
}

test('counts an upload as stuck after four minutes of failures, however many attempts were made', () => {
  const always = () => true;
  // The eighth counted failure comes after seven doubling delays: 2 + 4 + 8 + … + 128 = 254
  // seconds.
  expect(secondsToStuck(always)).toBe(254);
  expect(secondsToStuck(always, 1)).toBe(254);
});

test('does not count the time in which the service did not respond', () => {
  expect(secondsToStuck(() => false)).toBe(Infinity);
  // The first answered failure restarts the count, so the full 254 seconds follow the silence.
  const silence = 1000;
  expect(secondsToStuck((second) => second >= silence)).toBeGreaterThan(silence + 240);
});
