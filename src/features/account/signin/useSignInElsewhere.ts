import { useEffect, useEffectEvent } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { afterSignInHandoff } from '#features/account/session/referral.ts';
import { readStoredRefreshToken } from '#transport/session/tokens.ts';

/**
 * Signs the user in here after a sign-in in another window. This works only for sessions with "stay signed in". Does
 * nothing while the user is trying to sign in here.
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
    return () => listening.abort();
  }, []);
}
