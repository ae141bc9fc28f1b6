import { afterEach, expect, test, vi } from 'vitest';
import { acquireControlLease } from './controlLease.ts';
import { acquireRecordingControl } from './controlLock.ts';

const leaseKey = 'vorlane:recording-lease:one';
/** What another page would do: it knows nothing of what this one holds. */
const askAsAnotherPage = () => acquireControlLease('one', new Set());

afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
});

test('a recording is controlled once, and can be taken again as soon as it is free', async () => {
  const control = await acquireRecordingControl('lock');
  expect(await acquireRecordingControl('lock')).toBeUndefined();
  control!.release();
  expect([control!.isOwned(), control!.signal.aborted]).toEqual([false, true]);
  const next = await acquireRecordingControl('lock');
  expect(next!.isOwned()).toBe(true);
  next!.release();
});

test('a recording that another page controls is left alone', async () => {
  let close = () => {};
  const controlled = new Promise<void>((resolve) => {
    void navigator.locks.request('vorlane-recording-control:other', () => {
      resolve();
      return new Promise<void>((end) => (close = end));
    });
  });
  await controlled;
  expect(await acquireRecordingControl('other')).toBeUndefined();
  close();
  await expect.poll(async () => (await acquireRecordingControl('other'))?.isOwned()).toBe(true);
});

test('without locks, one of the pages that ask at the same moment gets the lease', async () => {
  const answers = await Promise.all([askAsAnotherPage(), askAsAnotherPage(), askAsAnotherPage()]);
  const [owner, ...others] = answers.filter((answer) => answer !== undefined);
  expect(others).toEqual([]);
  expect(await askAsAnotherPage()).toBeUndefined();
  expect(Object.keys(localStorage)).toEqual([leaseKey]);

  const lease = JSON.parse(localStorage.getItem(leaseKey)!) as object;
  localStorage.setItem(leaseKey, JSON.stringify({ ...lease, token: 'another' }));
  expect([owner!.isOwned(), owner!.signal.aborted]).toEqual([false, true]);
});

test('the lease of a lost page ends by itself', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  const owner = await askAsAnotherPage();
  vi.advanceTimersByTime(60_000);
  expect(owner!.isOwned()).toBe(true);
  const lost = Date.now();
  vi.clearAllTimers();
  vi.setSystemTime(lost + 14_000);
  expect(await askAsAnotherPage()).toBeUndefined();
  vi.setSystemTime(lost + 15_001);
  expect((await askAsAnotherPage())!.isOwned()).toBe(true);
});
