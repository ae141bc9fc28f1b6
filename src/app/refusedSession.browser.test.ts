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
import './router.ts';
import { signOutToLogin } from './refusedSession.ts';
import { reloadPage } from './reloadPage.ts';

registerAppCallbacks({ startAnew: reloadPage });

beforeEach(() => {
  clearTokens();
  resetSession();
  // Here nothing is loaded anew.
  history.replaceState(null, '', '/login');
});

test.each([
  ['of a user', () => storeTokens({ access_token: 'a', refresh_token: 'r', expires_in: 60 }), true],
  [
    'that has run out before the visit',
    () => {
      localStorage.setItem('vorlane.refresh_token', 'r');
      useAuthStore.setState({ bootstrapping: true });
    },
    false,
  ],
  ['of nobody, while somebody signs in', () => {}, false],
])('the end of a session %s', (_, begin, isWorkVoid) => {
  begin();
  const isSameSession = sessionGuard();
  signOutToLogin();
  expect(getRefreshToken()).toBeUndefined();
  expect(isSameSession()).toBe(!isWorkVoid);
});

test.each(['/invite', '/share/abc', '/terms/'])('who is at %s stays there', async (path) => {
  history.replaceState(null, '', path);
  signOutToLogin();
  await new Promise((resolve) => setTimeout(resolve));
  expect(location.pathname).toBe(path);
});

test('a page that alone has a recording leads to the sign-in without being loaded anew', async () => {
  const commit = beginLocalCommit();
  history.replaceState(null, '', '/timeline?q=tides');
  storeTokens({ access_token: 'a', refresh_token: 'r', expires_in: 60 });
  signOutToLogin('The session has ended');
  linkLocalCommitToRecovery('refused-by-the-disk', commit);
  await expect.poll(() => location.pathname).toBe('/login');
  expect(history.state.usr).toMatchObject({ returnTo: '/timeline?q=tides' });
  endLocalCommit(commit);
});
