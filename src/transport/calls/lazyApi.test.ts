/*
 * Checks how `lazyApi` loads a module at the first call, shares it between calls, and behaves when
 * loading fails, hangs or outlasts the session.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { lazyApi } from './lazyApi.ts';

const calls = {
  createShare: async (title: string) => `shared ${title}`,
  listShares: async () => {
    throw new Error('offline');
  },
};

test('loads the module once, at the first call', async () => {
  const load = vi.fn(async () => calls);
  const api = lazyApi(load);
  expect(load).not.toHaveBeenCalled();
  expect(await Promise.all([api.createShare('one'), api.createShare('two')])).toEqual([
    'shared one',
    'shared two',
  ]);
  await expect(api.listShares()).rejects.toThrow('offline');
  expect(load).toHaveBeenCalledOnce();
});

test('loads the module again after an error', async () => {
  // Only the first load rejects. `loadOnce` forgets a rejected promise, so the second call starts
  // a new load.
  const load = vi.fn(async () => calls).mockRejectedValueOnce(new Error('missing chunk'));
  const api = lazyApi(load);
  await expect(api.createShare('one')).rejects.toThrow('missing chunk');
  await expect(api.createShare('two')).resolves.toBe('shared two');
});

test("a call fails if its module doesn't load within 30 seconds, and isn't sent later", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const createShare = vi.fn(calls.createShare);
  let arrive = (_module: { createShare: typeof createShare }) => {};
  const api = lazyApi(
    () => new Promise<{ createShare: typeof createShare }>((resolve) => void (arrive = resolve)),
  );
  const call = api.createShare('one');
  // The expectation is attached before the clock moves, so that the rejection already has a
  // handler when it occurs.
  const failed = expect(call).rejects.toMatchObject({ code: 'ECONNABORTED' });
  await vi.advanceTimersByTimeAsync(30_000);
  await failed;
  // The timeout ended the call but not the loading. The late module therefore still serves the
  // second call, and the single `createShare` shows that the first call was dropped.
  arrive({ createShare });
  await expect(api.createShare('two')).resolves.toBe('shared two');
  expect(createShare).toHaveBeenCalledOnce();
});

test('reloads the page once if a deployment has removed the module', async () => {
  const reload = vi.fn<() => void>();
  const kept = new Map<string, string>();
  const sessionStorage = {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
  };
  const page = { location: { reload }, sessionStorage };
  vi.stubGlobal('window', Object.assign(new EventTarget(), page));
  vi.stubGlobal('fetch', async () => Response.json({}));
  onTestFinished(() => void vi.unstubAllGlobals());
  const missing = new TypeError('Failed to fetch dynamically imported module: /assets/calls.js');
  const api = lazyApi((): Promise<typeof calls> => Promise.reject(missing));
  await expect(api.createShare('one')).rejects.toBe(missing);
  // `renewPage` throws without waiting for the reload, so the test has to poll for it.
  await expect.poll(() => reload).toHaveBeenCalledOnce();
  await expect(api.createShare('two')).rejects.toBe(missing);
  // Nothing signals that a reload was left out, so the test gives a second one 50 ms to appear.
  // Both failures have the same key, the text of `load`.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(reload).toHaveBeenCalledOnce();
});

test("doesn't send a call if the session has changed while the module was loading", async () => {
  const api = lazyApi(async () => calls);
  // The call takes its session guard at once, before the module arrives.
  const call = api.createShare('one');
  resetSession();
  await expect(call).rejects.toThrow('Session changed');
  await expect(api.createShare('two')).resolves.toBe('shared two');
});
