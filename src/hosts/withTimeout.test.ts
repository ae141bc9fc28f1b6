/*
 * Checks with a limit of 5 ms that silent work rejects with the given message, while an earlier
 * result or error comes through unchanged.
 */
import { expect, test } from 'vitest';
import { withTimeout } from './withTimeout.ts';

test('rejects with the message after the timeout, and otherwise returns the outcome of the work', async () => {
  const silent = new Promise(() => undefined);
  await expect(withTimeout(silent, 5, 'No answer')).rejects.toThrow('No answer');
  expect(await withTimeout(Promise.resolve('here'), 5, 'No answer')).toBe('here');
  await expect(withTimeout(Promise.reject(new Error('broken')), 5, '')).rejects.toThrow('broken');
});
