/*
 * Runs the retry runner with fake timers, so that the waits between attempts take no real time.
 * The cases follow one runner through a shared run, a final failure and a reset.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createRetryRunner } from './retryRunner.ts';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const unavailable = { response: { status: 503 } };

test('retries after a temporary error, and shares the run between callers', async () => {
  const { run } = createRetryRunner();
  const work = vi.fn(async () => 'done').mockRejectedValueOnce(unavailable);
  const results = Promise.all([run(work), run(work)]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(await results).toEqual(['done', 'done']);
  expect(work).toHaveBeenCalledTimes(2);
});

test('keeps the error after five attempts until the runner is reset', async () => {
  const { run, reset } = createRetryRunner();
  const work = vi.fn(async (): Promise<string> => {
    throw unavailable;
  });
  // The expectation is attached before the clock moves. Otherwise the promise would reject without
  // a handler, which Vitest reports as an error.
  const failed = expect(run(work)).rejects.toBe(unavailable);
  await vi.advanceTimersByTimeAsync(15_000);
  await failed;
  await expect(run(async () => 'new')).rejects.toBe(unavailable);
  expect(work).toHaveBeenCalledTimes(5);

  reset();
  const waiting = expect(run(work)).rejects.toThrow('Operation aborted');
  // Lets the first attempt fail, so that the second reset interrupts the wait before the next one.
  await vi.advanceTimersByTimeAsync(0);
  reset();
  await waiting;
  await expect(run(async () => 'new')).resolves.toBe('new');
});
