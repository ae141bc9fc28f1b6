/*
 * Turns the refresh token of an earlier visit into a running session by renewing the access token
 * and then loading the user.
 */
import { accountApi } from '#features/account/api.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { refreshAccessToken } from '#transport/session/refresh.ts';
import { hasRestorableSession } from '#transport/session/tokens.ts';
import type { AuthStoreHandle } from './authState.ts';
import { beginSignIn } from './signInAttempt.ts';

const retryDelayMs = 3000;

/**
 * Returns the action that restores the session of an earlier visit. The action retries until the service has either
 * renewed or refused the session.
 */
export function sessionBootstrap(
  { set, get }: AuthStoreHandle,
  loadMe: () => Promise<void>,
  reloadUser: () => void,
): () => Promise<void> {
  return async function bootstrap() {
    if (!get().bootstrapping) return;
    const isNewest = beginSignIn();
    void preloadApi(accountApi);
    try {
      await refreshAccessToken();
    } catch (failure) {
      if (!isNewest()) return;
      // Stays true while a stored session is left to try again. Otherwise the restoration ends
      // here, without a timer.
      const bootstrapping = hasRestorableSession();
      set({ user: null, authed: false, bootstrapping });
      if (!bootstrapping) return;
      set({ error: failure });
      // If a sign-in begins during the delay, this attempt is outdated and the timer does nothing.
      setTimeout(() => isNewest() && bootstrap(), retryDelayMs);
      return;
    }
    if (!isNewest()) return;
    set({ authed: true });
    await loadMe();
    if (!isNewest()) return;
    set({ bootstrapping: false });
    // `loadMe` can settle without a user, for example after a 502.
    if (!get().user) reloadUser();
  };
}
