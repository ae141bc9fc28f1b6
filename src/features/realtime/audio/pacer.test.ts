/*
 * Checks the pacer's token budget on a fake clock, with steps that return a fixed outcome.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AudioSendPacer, type SendOutcome } from './pacer.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function pace(outcome: () => SendOutcome) {
  const step = vi.fn(outcome);
  return {
    step,
    pacer: new AudioSendPacer({ intervalMs: 100, burst: 10, step, isPending: () => true }),
  };
}

test('sends a backlog in one burst, and then one frame per interval', async () => {
  const { step, pacer } = pace(() => 'sent');
  // One minute would earn 600 tokens, but the burst caps them at 10.
  await vi.advanceTimersByTimeAsync(60_000);
  pacer.wake();
  expect(step).toHaveBeenCalledTimes(10);
  await vi.advanceTimersByTimeAsync(1000);
  expect(step).toHaveBeenCalledTimes(20);
  pacer.cancel();
  await vi.advanceTimersByTimeAsync(1000);
  expect(step).toHaveBeenCalledTimes(20);
});

test('tries again after a blocked step, but not if there is nothing to send', async () => {
  const blocked = pace(() => 'blocked');
  const empty = pace(() => 'empty');
  blocked.pacer.wake();
  empty.pacer.wake();
  await vi.advanceTimersByTimeAsync(300);
  // One step runs on waking, then one each at 100, 200 and 300 ms. An empty step schedules
  // nothing, even though `isPending` returns true.
  expect(blocked.step).toHaveBeenCalledTimes(4);
  expect(empty.step).toHaveBeenCalledOnce();
});
