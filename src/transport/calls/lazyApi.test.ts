import { expect, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { lazyApi } from './lazyApi.ts';

const calls = {
  createShare: async (title: string) => `shared ${title}`,
  listShares: async () => {
    throw new Error('offline');
  },
};

test('the calls load once, with the first of them, however many wait', async () => {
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

test('calls that could not be loaded are loaded again by the next one', async () => {
  const load = vi.fn(async () => calls).mockRejectedValueOnce(new Error('missing chunk'));
  const api = lazyApi(load);
  await expect(api.createShare('one')).rejects.toThrow('missing chunk');
  await expect(api.createShare('two')).resolves.toBe('shared two');
});

test('a call whose code loads until somebody else has signed in is not made', async () => {
  const api = lazyApi(async () => calls);
  const call = api.createShare('one');
  resetSession();
  await expect(call).rejects.toThrow('Session changed');
  await expect(api.createShare('two')).resolves.toBe('shared two');
});
