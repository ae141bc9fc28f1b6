/*
 * Imitates a sign-in on another tab by storing a refresh token while the login page is open, and
 * checks that the page signs in and resets the stored choice.
 */
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { lastingToken } from '#transport/session/refreshTokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useAuthStore } from '../session/authStore.ts';
import { staySignedIn } from '../session/staySignedIn.ts';
import LoginPage from './LoginPage.tsx';

test('forgets the choice not to stay signed in when the user signs in on another tab', async () => {
  await service.reset();
  staySignedIn.write(false);
  renderElement(
    <ToastProvider>
      <MemoryRouter>
        <LoginPage />
      </MemoryRouter>
    </ToastProvider>,
  );
  const { refresh_token } = await service.signIn();
  lastingToken.write(refresh_token);
  await expect
    .poll(() => {
      // Browsers send `storage` events only to other documents, so the test sends its own. Each
      // poll repeats it, because `useSignInElsewhere` ignores events while a bootstrap runs.
      window.dispatchEvent(new StorageEvent('storage'));
      return useAuthStore.getState().user;
    })
    .toBeTruthy();
  await expect.poll(staySignedIn.read).toBe(true);
});
