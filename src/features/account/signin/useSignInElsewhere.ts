import { useEffect, useEffectEvent } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { afterSignInHandoff } from '#features/account/session/referral.ts';
import { readStoredRefreshToken, restoreLostSessions } from '#transport/session/tokens.ts';

/**
 * Uses a session that the user starts in another window, unless a sign-in is running here. A session without "stay
 * signed in" is not shared, because the next user of this window may be another person.
 */
export function useSignInElsewhere(trying: boolean): void {
  const follow = useEffectEvent(() => {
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
    window.addEventListener('storage', () => follow(), { signal });
    // A page in the back/forward cache gets no `storage` events, so check when the page is shown again.
    window.addEventListener('pageshow', () => follow(), { signal });
    // After a crash, the browser may have lost the last changes to local storage, so restore the sessions from their
    // second copy.
    void restoreLostSessions().then(() => {
      if (!signal.aborted) follow();
    });
    return () => listening.abort();
  }, []);
}
