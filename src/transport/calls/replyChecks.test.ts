/*
 * Checks the conversion of times and 64-bit integers from replies.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { timeOnDevice, timestampToIso, toSafeInteger } from './replyChecks.ts';

test('converts a time to UTC with milliseconds, and an impossible time to undefined', () => {
  expect(timestampToIso({ seconds: 0n, nanos: 0 })).toBe('1970-01-01T00:00:00.000Z');
  // 9,999,999 ns are just under 10 ms, and rounding down gives `.009`.
  expect(timestampToIso({ seconds: 1_769_846_709n, nanos: 9_999_999 })).toBe(
    '2026-01-31T08:05:09.009Z',
  );
  // 10^18 ms lie beyond the range of `Date`, whose `toISOString` would throw.
  expect(timestampToIso({ seconds: 10n ** 15n, nanos: 0 })).toBeUndefined();
});

test('converts a time of the service for a device whose clock is an hour fast', () => {
  vi.useFakeTimers({ now: Date.parse('2026-01-31T09:00:00Z') });
  onTestFinished(() => void vi.useRealTimers());
  const end = { seconds: BigInt(Date.parse('2026-01-31T08:01:00Z') / 1000), nanos: 0 };
  const answer = { headers: { date: 'Sat, 31 Jan 2026 08:00:00 GMT' } };
  // The device shows 09:00 when the answer says 08:00, so 08:01 becomes 09:01. Without a `date`
  // header the time stays as it is.
  expect(timeOnDevice(end, answer)).toBe('2026-01-31T09:01:00.000Z');
  expect(timeOnDevice(end, { headers: {} })).toBe('2026-01-31T08:01:00.000Z');
});

test('rejects an integer that is too large for a number, and names its field', () => {
  expect(toSafeInteger(2n ** 53n - 1n, 'id')).toBe(Number.MAX_SAFE_INTEGER);
  // 2^53 itself is refused, because 2^53 + 1 would round to the same number.
  expect(() => toSafeInteger('9007199254740992', 'id')).toThrow(
    'Invalid API response: id 9007199254740992 超出安全整数范围',
  );
});
