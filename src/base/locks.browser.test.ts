/*
 * Makes lock requests reject with a `SecurityError` and checks that `holdLock` still resolves to a
 * release function.
 */
import { expect, test, vi } from 'vitest';
import { holdLock } from './locks.ts';

test('goes on without a lock where the site may not store data', async () => {
  const forbidden = new DOMException('Access is denied', 'SecurityError');
  vi.spyOn(navigator.locks, 'request').mockRejectedValue(forbidden);
  await expect(holdLock('import')).resolves.toBeTypeOf('function');
});
