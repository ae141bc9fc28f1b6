/*
 * Checks the two ways out of a start that doesn't finish: a retry after a long wait, and
 * discarding the session after a refused token refresh. The second test drives the real auth store
 * with a scripted service reply.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { page } from 'vitest/browser';
import { lastingToken } from '#transport/session/refreshTokens.ts';
import { hasRestorableSession } from '#transport/session/tokens.ts';
import { useAuthStore } from './authStore.ts';
import { StartupErrorScreen } from './StartupErrorScreen.tsx';

afterEach(() => vi.useRealTimers());

test('shows a message and a retry button if the start takes too long', async () => {
  // Only `setTimeout` is faked, so the test decides when the wait ends while other timers keep
  // running.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  renderElement(<StartupErrorScreen />);
  await expect.element(page.getByRole('status', { name: 'Loading' })).toBeVisible();
  expect(page.getByRole('alert').query()).toBeNull();
  // Passes the 5000 ms that the screen waits before it shows the notice.
  vi.advanceTimersByTime(6000);
  await expect.element(page.getByRole('alert')).toHaveTextContent('took too long');
  await expect.element(page.getByRole('button', { name: 'Retry' })).toBeVisible();
});

test('lets the user discard the session and sign in again if a proxy blocks the token refresh', async () => {
  // Gives `bootstrap` a stored session to restore.
  lastingToken.write('old');
  useAuthStore.setState({ bootstrapping: true });
  // The button for signing in again appears only for status 401 or 403.
  await service.script('POST /auth/refresh', { status: 403, body: { message: 'Blocked' } }, 100);
  await useAuthStore.getState().bootstrap();
  renderElement(<StartupErrorScreen />);
  await page.getByRole('button', { name: 'Sign in' }).click();
  expect(hasRestorableSession()).toBe(false);
  expect(useAuthStore.getState().bootstrapping).toBe(false);
});
