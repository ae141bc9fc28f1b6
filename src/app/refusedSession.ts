import { useAuthStore } from '#features/account/session/authStore.ts';
import { leaveSession } from '#transport/session/leaveSession.ts';
import { clearTokens, hasAccessToken } from '#transport/session/tokens.ts';
import { reloadPage } from './reloadPage.ts';

/** Ends a session that the service has refused, and opens the sign-in page if the current page needs an account. */
export function signOutToLogin(reason = useAuthStore.getState().refusal): void {
  if (hasAccessToken()) {
    clearTokens();
    return leaveSession({ reason });
  }
  // The page is still starting. Its guards will open the sign-in page if it needs an account.
  if (useAuthStore.getState().bootstrapping) {
    clearTokens();
    return useAuthStore.setState({ refusal: reason });
  }
  // Keep the tokens and the session here. This call may come from a late request of the old session, while the user is
  // signing in again.
  reloadPage({ reason });
}
