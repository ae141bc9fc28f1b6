/*
 * Checks when a facade loads its groups, and what a failed load or a new session does to a call.
 * `facadeOver` builds a facade with one group, whose loading the tests control through `load`.
 */
import { expect, test, vi } from 'vitest';
import { group } from './apiGroup.ts';
import { createFacade } from './facade.ts';
import { resetSession } from '#transport/session/generation.ts';

function facadeOver(load: () => Promise<object>) {
  const shares = {
    createShare: async (title: string) => `shared ${title}`,
    listShares: async () => {
      throw new Error('offline');
    },
  };
  const loadShares = vi.fn(async () => {
    await load();
    return shares;
  });
  // The facade finds the group of a call by these names, before the group itself is loaded.
  const groups = { share: group(loadShares, ['createShare', 'listShares']) };
  return { facade: createFacade(async () => groups), loadShares };
}

test('a group loads once, at its first call, however many calls wait for it', async () => {
  const { facade, loadShares } = facadeOver(async () => ({}));
  expect(loadShares).not.toHaveBeenCalled();
  expect(await Promise.all([facade.createShare('one'), facade.createShare('two')])).toEqual([
    'shared one',
    'shared two',
  ]);
  // This error comes from the method and not from loading, so the group stays loaded.
  await expect(facade.listShares()).rejects.toThrow('offline');
  expect(loadShares).toHaveBeenCalledOnce();
});

test('a group that could not be loaded is loaded again by the next call', async () => {
  const load = vi.fn(async () => ({})).mockRejectedValueOnce(new Error('missing chunk'));
  const { facade } = facadeOver(load);
  await expect(facade.createShare('one')).rejects.toThrow('missing chunk');
  await expect(facade.createShare('two')).resolves.toBe('shared two');
});

test('a call whose group loads until somebody else has signed in is not made', async () => {
  const { facade } = facadeOver(async () => ({}));
  // The facade takes its session guard synchronously within this call, so the reset on the next
  // line falls between the call and its sending.
  const call = facade.createShare('one');
  resetSession();
  await expect(call).rejects.toThrow('Session changed');
  await expect(facade.createShare('two')).resolves.toBe('shared two');
});
