/*
 * Runs the chunk loader in a simulated tab whose reload marks live in a set and whose reloads are
 * only counted. Its `load` reports the loaded value, the error message or "reloading". The last
 * test calls the real `chunkReloadFlags.reload` instead, with a replaced `window`, to check how it
 * waits for holds.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { chunkReloadFlags, type ChunkReloadFlags, loadWithChunkReload } from './chunkReload.ts';
import { holdReloads, reloadWait } from './reloadHolds.ts';

const missing = new TypeError('Failed to fetch dynamically imported module: /assets/page.js');

function tab({ remembers = true } = {}) {
  const marks = new Set<string>();
  let reloads = 0;
  const flags: ChunkReloadFlags = {
    wasReloaded: (name) => marks.has(name),
    // `Set.add` returns the set, so this is true exactly if the tab remembers. False stands for
    // failed storage, after which the loader throws instead of reloading.
    markReloaded: (name) => remembers && !!marks.add(name),
    clearReloaded: (name) => void marks.delete(name),
    reload() {
      reloads += 1;
      // Never settles, like the real reload, so only the timer below can end the race.
      return new Promise(() => undefined);
    },
  };
  return {
    reloads: () => reloads,
    /** Resolves with "reloading" if the page reloads instead of loading the module. */
    load: (importer: () => Promise<string>) =>
      Promise.race([
        loadWithChunkReload('page', importer, flags).catch((failure: Error) => failure.message),
        new Promise((resolve) => setTimeout(resolve, 0, 'reloading')),
      ]),
  };
}

beforeEach(() => {
  vi.stubGlobal('fetch', async () => Response.json({}));
  return () => vi.unstubAllGlobals();
});

test('a missing page module reloads the page once, and again only after a successful load', async () => {
  const { load, reloads } = tab();
  expect(await load(() => Promise.reject(missing))).toBe('reloading');
  // The mark from the first call is still set, so the error is thrown. The success that follows
  // clears the mark and permits another reload.
  expect(await load(() => Promise.reject(missing))).toBe(missing.message);
  expect(await load(() => Promise.resolve('page'))).toBe('page');
  expect(await load(() => Promise.reject(missing))).toBe('reloading');
  expect(reloads()).toBe(2);
});

test('a module that loads at the second try needs no reload', async () => {
  const { load, reloads } = tab();
  const importer = vi.fn(async () => 'page').mockRejectedValueOnce(missing);
  expect(await load(importer)).toBe('page');
  expect(reloads()).toBe(0);
});

test('no reload after an error inside the module, without session storage, or while the site is unreachable', async () => {
  // The message contains none of the phrases for a missing module, so the loader throws it without
  // a second try.
  const fault = new Error('x is not a function');
  expect(await tab().load(() => Promise.reject(fault))).toBe(fault.message);
  expect(await tab({ remembers: false }).load(() => Promise.reject(missing))).toBe(missing.message);
  for (const answer of [
    () => Promise.reject(new TypeError('Failed to fetch')),
    async () => new Response(null, { status: 502 }),
  ]) {
    vi.stubGlobal('fetch', answer);
    expect(await tab().load(() => Promise.reject(missing))).toBe(missing.message);
  }
});

test('an import that fails because the user goes to another page reloads only a page that stays', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const window = new EventTarget();
  vi.stubGlobal('window', window);
  const { load, reloads } = tab();
  void load(async () => {
    window.dispatchEvent(new Event('beforeunload'));
    throw missing;
  });
  // Awaiting `load` above would hang, since its timer runs only with the fake clock. There is no
  // reload after 9 seconds, and exactly one after 20.
  await vi.advanceTimersByTimeAsync(9000);
  expect(reloads()).toBe(0);
  await vi.advanceTimersByTimeAsync(11_000);
  expect(reloads()).toBe(1);
});

test('a reload waits for all holds, including one that begins while it waits', async () => {
  const reload = vi.fn<() => void>();
  vi.stubGlobal('window', { location: { reload } });
  let isRecording = false;
  const allowing: (() => void)[] = [];
  const wait = () => new Promise<void>((resolve) => allowing.push(resolve));
  holdReloads({ isNeeded: () => isRecording, untilFree: wait, reason: 'recording' });
  holdReloads({ isNeeded: () => true, untilFree: wait });
  // Runs synchronously up to its first wait, so the loop finds a resolver in `allowing` at once.
  void chunkReloadFlags.reload();
  // In the first round, recording starts while the reload waits for the other hold, so releasing
  // that one leads to a new wait with the reason "recording". In the second, recording has
  // stopped, and the next wait belongs to the hold without a reason.
  for (const begins of [true, false]) {
    isRecording = begins;
    expect(reload).not.toHaveBeenCalled();
    allowing.pop()!();
    await expect.poll(() => allowing.length).toBe(1);
    expect(reloadWait.reason()).toBe(begins ? 'recording' : undefined);
  }
  allowing.pop()!();
  await expect.poll(() => reload).toHaveBeenCalledOnce();
});
