/*
 * Counts the distinct keys that `send` receives when the same input is sent twice and both
 * responses are lost.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { withIdempotencyKey } from './withIdempotencyKey.ts';

afterEach(() => vi.useRealTimers());

test.each([
  ['with the same key in the same form after an hour', 'form', 60, 1],
  ['with the same key after 4 minutes', undefined, 4, 1],
  ['with a new key after 6 minutes', undefined, 6, 2],
])('sends the same input again after a lost response: %s', async (_, form, minutes, makes) => {
  // Only `Date` is faked, because the wrapper compares clock times and sets no timers. The limit
  // is 5 minutes: 240,000 ms keeps the key, 360,000 ms doesn't.
  vi.useFakeTimers({ toFake: ['Date'] });
  const keys = new Set<string>();
  const create = withIdempotencyKey(async ({ key }, _input: string) => {
    keys.add(key);
    throw new Error('lost');
  });
  await expect(create('Call the dentist', form)).rejects.toThrow('lost');
  vi.setSystemTime(Date.now() + minutes * 60_000);
  await expect(create('Call the dentist', form)).rejects.toThrow('lost');
  expect(keys.size).toBe(makes);
});
