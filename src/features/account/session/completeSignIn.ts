/*
 * Carries a sign-in from the token request to the loaded user, and checks after each wait whether
 * the attempt still counts.
 */
import { accountApi } from '#features/account/api.ts';
import { t } from '#i18n/texts.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { isRetryableAfterSignIn } from '#transport/failures/errors.ts';
import { resetSession } from '#transport/session/generation.ts';
import { clearTokens, forgetTokens, storeTokens } from '#transport/session/tokens.ts';
import type { TokenSet } from '#transport/session/tokenSet.ts';
import type { User } from '../user/user.ts';
import type { AuthStoreHandle } from './authState.ts';
import { attemptGuard, beginSignIn } from './signInAttempt.ts';
import { staySignedIn } from './staySignedIn.ts';

export type CompleteSignIn = (requestTokens: () => Promise<TokenSet>) => Promise<void>;

/**
 * Returns the function that completes every sign-in: it requests the tokens, stores them and loads the user. A newer
 * sign-in cancels an older one.
 */
export function signInCompletion(
  { set }: AuthStoreHandle,
  setUser: (user: User) => void,
  reloadUser: () => void,
): CompleteSignIn {
  return async (requestTokens) => {
    forgetTokens();
    // Must come before `beginSignIn`, because a reset also makes the current attempt outdated.
    resetSession();
    const isNewest = beginSignIn();
    // Unlike `isNewest`, this stays true when the session was reset but no other sign-in has
    // begun, which tells an ended session from a replaced one.
    const isLastAttempt = attemptGuard();
    set({ loading: true });
    void preloadApi(accountApi);
    let hasTokens = false;
    try {
      const tokens = await requestTokens();
      if (!isNewest()) return;
      storeTokens(tokens, staySignedIn.read());
      hasTokens = true;
      const user = await accountApi.getMe();
      if (!isNewest()) return;
      set({ authed: true });
      setUser(user);
    } catch (failure) {
      if (!isLastAttempt()) return;
      // The service has already ended the new session.
      if (!isNewest()) throw new Error(t('errors.sessionExpired'));
      // A 503 for the user keeps the new session and loads the user later, while a 403 clears the
      // tokens and rejects.
      if (hasTokens && isRetryableAfterSignIn(failure)) {
        set({ authed: true });
        reloadUser();
        return;
      }
      if (hasTokens) clearTokens();
      throw failure;
    } finally {
      // An outdated attempt must not clear the flag that a newer one has set.
      if (isNewest()) set({ loading: false });
    }
  };
}
