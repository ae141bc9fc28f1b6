import { resetSession } from '#transport/http/generation.ts';
import { clearTokens, getRefreshToken, hasRestorableSession } from '#transport/http/tokens.ts';
import { appRoutes, toAppPath } from './paths.ts';

/** Where a sign-in is under way, which a reload would break. */
const signInPaths: string[] = [
  appRoutes.login,
  appRoutes.authCallback,
  appRoutes.miniProgramAuthCallback,
  appRoutes.cliAuth,
];

/**
 * Ends the session on this device and loads the sign-in page anew, with nothing of the former account in memory. A page
 * that has only started has nothing of it: there the guards lead to the sign-in page, from where one is needed.
 */
export function signOutToLogin(redirect = true): void {
  const isStarting = hasRestorableSession();
  // Without a session there may be a sign-in under way, which a late call of the last session must not stop.
  if (getRefreshToken()) {
    clearTokens();
    resetSession();
  }
  const path = toAppPath(location.pathname).replace(/\/+$/, '');
  if (redirect && !isStarting && !signInPaths.includes(path)) location.assign(appRoutes.login);
}
