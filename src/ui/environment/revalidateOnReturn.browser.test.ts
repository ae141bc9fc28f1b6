/*
 * Moves a fake clock, imitates a return to the page and counts the calls of `refresh`. Only `Date`
 * is faked, so the real `setTimeout` in `comeBack` still lets pending promise callbacks finish
 * before a test goes on.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { revalidateOnReturn } from './revalidateOnReturn.ts';

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

const comeBack = async (seconds: number) => {
  vi.setSystemTime(Date.now() + seconds * 1000);
  window.dispatchEvent(new Event('focus'));
  document.dispatchEvent(new Event('visibilitychange'));
  await new Promise((resolve) => setTimeout(resolve));
};

test('refreshes once when the user returns after 30 seconds, also after a failure, but not after the user has signed out', async () => {
  let canRefresh = true;
  const refresh = vi.fn(() => Promise.reject(new Error('offline')));
  const end = revalidateOnReturn(() => canRefresh, refresh);
  await comeBack(20);
  expect(refresh).not.toHaveBeenCalled();
  await comeBack(10);
  expect(refresh).toHaveBeenCalledTimes(1);
  // The last refresh was at 30 s. At 59 s it is only 29 s old, and at 89 s `canRefresh` refuses
  // without resetting the interval, so the next return refreshes without further waiting.
  await comeBack(29);
  canRefresh = false;
  await comeBack(30);
  expect(refresh).toHaveBeenCalledTimes(1);
  canRefresh = true;
  await comeBack(0);
  expect(refresh).toHaveBeenCalledTimes(2);
  resetSession();
  await comeBack(60);
  end();
  expect(refresh).toHaveBeenCalledTimes(2);
});

test('refreshes again when the network is back, after a refresh that has begun without it', async () => {
  let fail!: (failure: Error) => void;
  const refresh = vi.fn(() => Promise.resolve());
  refresh.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  const end = revalidateOnReturn(() => true, refresh);
  await comeBack(3600);
  window.dispatchEvent(new Event('online'));
  await comeBack(5);
  expect(refresh).toHaveBeenCalledTimes(1);
  // Only 5 s have passed since the first refresh began, so the second call comes from the
  // reconnect, which waited for the first to settle.
  fail(new Error('The request has timed out'));
  await comeBack(0);
  expect(refresh).toHaveBeenCalledTimes(2);
  end();
});

test('refreshes at once when a new day begins', async () => {
  vi.setSystemTime(new Date(2026, 2, 5, 23, 59, 55));
  const refresh = vi.fn(() => Promise.resolve());
  const end = revalidateOnReturn(() => true, refresh);
  // The clock goes to 23:59:56 and then to 00:00:01, far less than the 30 s interval.
  await comeBack(1);
  expect(refresh).not.toHaveBeenCalled();
  await comeBack(5);
  expect(refresh).toHaveBeenCalledTimes(1);
  end();
});
