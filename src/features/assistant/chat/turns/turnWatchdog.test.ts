/*
 * Runs the watchdog on a fake clock around a turn that settles only when its signal aborts, so the
 * moment of the rejection is the moment the watchdog gave up.
 */
import { expect, test, vi } from 'vitest';
import { withWatchdog } from './turnWatchdog.ts';

test('ends a turn after three minutes without a first event, or five minutes without a further one', async () => {
  vi.useFakeTimers();
  let onActivity = () => {};
  const ended = vi.fn();
  withWatchdog(undefined, (signal, report) => {
    onActivity = report;
    return new Promise((_, reject) => {
      signal.addEventListener('abort', () => reject(signal.reason));
    });
  }).catch(ended);
  await vi.advanceTimersByTimeAsync(179_000);
  onActivity();
  // The report at 179 s replaced the first limit of 180 s with a new one of 300 s, so another 299
  // s may pass.
  await vi.advanceTimersByTimeAsync(299_000);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(ended).toHaveBeenCalledWith(expect.objectContaining({ name: 'ProfileChatClientError' }));
  vi.useRealTimers();
});
