import { afterEach, expect, test, vi } from 'vitest';
import { withIdempotencyKey } from './withIdempotencyKey.ts';

afterEach(() => vi.useRealTimers());

test.each([
  ['the same form, however late', 'form', 60, 1],
  ['the same words, soon after', undefined, 4, 1],
  ['the same words, much later', undefined, 6, 2],
])('after a lost answer, %s', async (_, form, minutes, makes) => {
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
