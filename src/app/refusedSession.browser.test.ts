/*
 * Checks what signOutToLogin does to the tokens, the session and the address in the states in
 * which a refusal can arrive. The tests use the real store, router and reloadPage, so their
 * outcome shows in the stored token, in location and in history. They stay on public pages or keep
 * a recording unsaved, because a real reload would end the test page itself.
 */
import { beforeEach, expect, test } from 'vitest';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { resetSession, sessionGuard } from '#transport/session/generation.ts';
import { clearTokens, getRefreshToken, storeTokens } from '#transport/session/tokens.ts';
import {
  beginLocalCommit,
  endLocalCommit,
  linkLocalCommitToRecovery,
} from '#features/recorderState/localCommits.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { createToasts } from '#ui/toast/toasts.ts';
import './router.ts';
import { signOutToLogin } from './refusedSession.ts';
import { reloadPage } from './reloadPage.ts';

// Connects the end of a session in the transport layer with the real reloadPage, on which the last
// test depends for reaching the sign-in page.
registerAppCallbacks({ reloadAfterSession: reloadPage });

beforeEach(() => {
  clearTokens();
  resetSession();
  // A public page isn't reloaded.
  history.replaceState(null, '', '/login');
});

test.each([
  [
    'of a signed-in user',
    () => storeTokens({ access_token: 'a', refresh_token: 'r', expires_in: 60 }),
    true,
  ],
  [
    'that expired before the visit',
    () => {
      // Writes the refresh token directly instead of calling storeTokens, so that there is no
      // access token. With bootstrapping set, signOutToLogin then clears the tokens but doesn't
      // call leaveSession, and the session guard stays valid.
      localStorage.setItem('vorlane.refresh_token', 'r');
      useAuthStore.setState({ bootstrapping: true });
    },
    false,
  ],
  ['that ended before the user began to sign in again', () => {}, false],
])('clears the tokens of a session %s', (_, begin, isWorkVoid) => {
  begin();
  // Take the guard after the session has begun and before it is refused, because it compares the
  // session of this moment with the later one.
  const isSameSession = sessionGuard();
  signOutToLogin();
  expect(getRefreshToken()).toBeUndefined();
  expect(isSameSession()).toBe(!isWorkVoid);
});

test.each(['/invite', '/share/abc', '/terms/'])(
  "signing out doesn't leave the public page %s",
  async (path) => {
    history.replaceState(null, '', path);
    signOutToLogin();
    // reloadPage does its work in a timer, so let one timer pass before checking that the address
    // is unchanged.
    await new Promise((resolve) => setTimeout(resolve));
    expect(location.pathname).toBe(path);
  },
);

test('opens the sign-in page without a reload if only this page still holds a recording', async () => {
  // The open commit makes the recording count as not yet stored, which leads reloadPage to open
  // the sign-in page within the running client.
  const commit = beginLocalCommit();
  history.replaceState(null, '', '/timeline?q=tides');
  storeTokens({ access_token: 'a', refresh_token: 'r', expires_in: 60 });
  signOutToLogin('The session has ended');
  const { raised, show } = createToasts();
  // While `leaving` is set in the auth store, toasts are muted, so this late message must not
  // appear.
  show('An answer of the old session', 'error');
  expect(raised.getState().toasts).toEqual([]);
  linkLocalCommitToRecovery('refused-by-the-disk', commit);
  await expect.poll(() => location.pathname).toBe('/login');
  expect(history.state.usr).toMatchObject({ returnTo: '/timeline?q=tides' });
  endLocalCommit(commit);
});
