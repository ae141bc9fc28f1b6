import { resetSession } from '#transport/http/generation.ts';
import { clearTokens, hasAccessToken, hasRestorableSession } from '#transport/http/tokens.ts';
import { appRoutes, toAppPath } from './paths.ts';

/** Where a sign-in is under way, which a reload would break. */
const signInPaths: string[] = [
  appRoutes.login,
  appRoutes.authCallback,
  appRoutes.miniProgramAuthCallback,
  appRoutes.cliAuth,
];

/** Ends the session on this device and loads the sign-in page anew, with nothing of the former account in memory. */
export function signOutToLogin(redirect = true): void {
  if (hasRestorableSession()) {
    // The page has only started, as a visitor's: its guards know whether it needs an account.
    clearTokens();
    return;
  }
  // Without a session there may be a sign-in under way, which a late call of the last session must not stop.
  if (hasAccessToken()) {
    clearTokens();
    resetSession();
  }
  const path = toAppPath(location.pathname).replace(/\/+$/, '');
  if (redirect && !signInPaths.includes(path)) location.assign(appRoutes.login);
}
