/*
 * Queues a load that never settles before a second one, then moves fake time past the ten-second
 * patience that frees the queue.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { preloadWhenIdle } from './preloadWhenIdle.ts';

test('loads the next part even if one never arrives', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const next = vi.fn<() => Promise<void>>(async () => {});
  preloadWhenIdle(() => new Promise(() => {}));
  preloadWhenIdle(next);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(next).toHaveBeenCalled();
});
