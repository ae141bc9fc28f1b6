import { useEffect, useEffectEvent } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { afterSignInHandoff } from '#features/account/session/referral.ts';
import { joinOtherWindows } from '#transport/session/refreshTokens.ts';
import { readStoredRefreshToken } from '#transport/session/tokens.ts';

/**
 * Signs the user in here if they are signed in in another window, and after a later sign-in there with "stay signed in".
 * Does nothing while the user is trying to sign in here.
 */
export function useSignInElsewhere(trying: boolean): void {
  const signInFromStorage = useEffectEvent(() => {
    const { authed, bootstrapping, bootstrap } = useAuthStore.getState();
    if (trying || authed || bootstrapping || !readStoredRefreshToken()) return;
    useAuthStore.setState({ bootstrapping: true });
    void bootstrap().then(() => {
      if (useAuthStore.getState().authed) afterSignInHandoff();
    });
  });
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    window.addEventListener('storage', () => signInFromStorage(), { signal });
    // A page in the back/forward cache gets no `storage` events, so check when the page is shown again.
    window.addEventListener('pageshow', () => signInFromStorage(), { signal });
    // A user who doesn't stay signed in may be signed in in another window. A link in a new tab then opens at once.
    void joinOtherWindows().then(() => {
      if (!signal.aborted) signInFromStorage();
    });
    return () => listening.abort();
  }, []);
}
