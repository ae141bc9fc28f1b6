/*
 * Mounts the revalidation hook in two lists and counts the requests for moments while a fake clock
 * advances.
 */
import { expect, test, vi } from 'vitest';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useMomentRevalidation } from './useMomentRevalidation.ts';

function List({ mayChange }: { mayChange?: () => boolean }) {
  useMomentRevalidation(mayChange);
  return null;
}

test('reloads the moments once for two lists, but not while the user is reading in one', async () => {
  storeTokens(await service.signIn());
  await useAuthStore.getState().loadMe();
  // `setTimeout` stays real, because `expect.poll` and the requests need it.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  let isAtTop = false;
  renderElement(
    <>
      <List />
      <List mayChange={() => isAtTop} />
    </>,
  );
  const lists = async () =>
    (await service.requests()).filter(({ call }) => call === 'GET /moments').length;
  await service.reset();
  vi.advanceTimersByTime(60_000);
  isAtTop = true;
  vi.advanceTimersByTime(60_000);
  // The first minute adds no request, because one list refuses the change. The second adds one for
  // both lists together.
  await expect.poll(lists).toBe(1);
  undraw();
  // Unmounting must leave no interval running.
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});
