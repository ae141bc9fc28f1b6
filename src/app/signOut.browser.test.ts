/*
 * Calls `signOutToLogin` without a redirect twice: without tokens it leaves the session guard
 * current, and with stored tokens it ends that session and clears the refresh token.
 */
import { expect, test } from 'vitest';
import { sessionGuard } from '#transport/http/generation.ts';
import { getRefreshToken, storeTokens } from '#transport/http/tokens.ts';
import { signOutToLogin } from './signOut.ts';

test('a late call of the last session does not stop the sign-in that begins the next', () => {
  const isSignInCurrent = sessionGuard();
  signOutToLogin(false);
  expect(isSignInCurrent()).toBe(true);

  storeTokens({ access_token: 'a', refresh_token: 'r', expires_in: 60 });
  signOutToLogin(false);
  expect(isSignInCurrent()).toBe(false);
  expect(getRefreshToken()).toBeUndefined();
});
