import { leaveSession } from '#transport/session/leaveSession.ts';
import { clearTokens, hasAccessToken } from '#transport/session/tokens.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { reloadPage } from './reloadPage.ts';

/**
 * Ends a session that the service has refused, and leads to the sign-in page from one that needs a session. A late call
 * of that session knows no reason.
 */
export function signOutToLogin(reason = useAuthStore.getState().refusal): void {
  if (hasAccessToken()) {
    clearTokens();
    return leaveSession({ reason });
  }
  // The page has only started, as a visitor's: its guards know whether it needs an account.
  if (useAuthStore.getState().bootstrapping) {
    clearTokens();
    return useAuthStore.setState({ refusal: reason });
  }
  // There may be a sign-in under way, which a late call of the last session must not stop.
  reloadPage({ reason });
}
