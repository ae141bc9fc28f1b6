import { MemoryRouter, Route, Routes } from 'react-router';
import { expect, test } from 'vitest';
import { draw } from '#base/testing/draw.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import {
  beginLocalCommit,
  endLocalCommit,
  linkLocalCommitToRecovery,
} from '#features/recorder/localCommits.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { RequireSignIn } from './guards.tsx';
import './router.ts';
import { signOutToLogin } from './signOut.ts';

test('nobody fills in a sign-in page that is about to load anew', async () => {
  const commit = beginLocalCommit();
  history.replaceState(null, '', '/timeline');
  storeTokens({ access_token: 'a', refresh_token: 'r', expires_in: 60 });
  useAuthStore.setState({ authed: true });
  const page = <RequireSignIn>My recordings</RequireSignIn>;
  const drawn = draw(
    <MemoryRouter initialEntries={['/timeline']}>
      <Routes>
        <Route path="/login" element="Sign in" />
        <Route path="/timeline" element={page} />
      </Routes>
    </MemoryRouter>,
  );
  await expect.poll(() => drawn.textContent).toBe('My recordings');
  signOutToLogin();
  await expect.poll(() => drawn.textContent).toBe('');

  // This page has to stay after all.
  linkLocalCommitToRecovery('refused-by-the-disk', commit);
  await expect.poll(() => drawn.textContent).toBe('Sign in');
  endLocalCommit(commit);
});
