/*
 * Checks that a recording has one controller at a time, through browser locks and through the
 * lease in local storage. The lease tests call `acquireControlLease` directly with an empty set,
 * so only storage can turn a request away. Storage is cleared after each test, because a leftover
 * lease would block the next one.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { acquireControlLease } from './controlLease.ts';
import { acquireRecordingControl } from './controlLock.ts';

const leaseKey = 'vorlane:recording-lease:one';
/** Requests the lease like another page, which doesn't know what this page controls. */
const askAsAnotherPage = () => acquireControlLease('one', new Set());

afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
});

test('gives control of a recording only once, and again after its release', async () => {
  const control = await acquireRecordingControl('lock');
  expect(await acquireRecordingControl('lock')).toBeUndefined();
  control!.release();
  expect([control!.isOwned(), control!.signal.aborted]).toEqual([false, true]);
  const next = await acquireRecordingControl('lock');
  expect(next!.isOwned()).toBe(true);
  next!.release();
});

test('does not take a recording that another page controls', async () => {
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
  // The browser frees the lock some time after `close()`, and a request in between gets nothing,
  // so this asks repeatedly.
  await expect.poll(async () => (await acquireRecordingControl('other'))?.isOwned()).toBe(true);
});

test('without locks, gives the lease to only one of the pages that request it at the same time', async () => {
  // Each call writes its entry before it first waits, so the tickets are 1, 2 and 3, and the
  // lowest wins.
  const answers = await Promise.all([askAsAnotherPage(), askAsAnotherPage(), askAsAnotherPage()]);
  const [owner, ...others] = answers.filter((answer) => answer !== undefined);
  expect(others).toEqual([]);
  expect(await askAsAnotherPage()).toBeUndefined();
  expect(Object.keys(localStorage)).toEqual([leaseKey]);

  const lease = JSON.parse(localStorage.getItem(leaseKey)!) as object;
  // `isOwned` reads the stored token again, finds a different one and aborts the signal.
  localStorage.setItem(leaseKey, JSON.stringify({ ...lease, token: 'another' }));
  expect([owner!.isOwned(), owner!.signal.aborted]).toEqual([false, true]);
});

test('lets the lease of a lost page expire', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  const owner = await askAsAnotherPage();
  vi.advanceTimersByTime(60_000);
  expect(owner!.isOwned()).toBe(true);
  const lost = Date.now();
  // Stops the renewal without a release, as if the page had vanished. The last renewal, at 60 s,
  // keeps the lease until `lost` + 15,000 ms.
  vi.clearAllTimers();
  vi.setSystemTime(lost + 14_000);
  expect(await askAsAnotherPage()).toBeUndefined();
  vi.setSystemTime(lost + 15_001);
  expect((await askAsAnotherPage())!.isOwned()).toBe(true);
});
