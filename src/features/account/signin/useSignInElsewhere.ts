import { useEffect, useEffectEvent } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { readStoredRefreshToken, restoreLostSessions } from '#transport/session/tokens.ts';

/**
 * Takes up a session that the visitor begins in another window, unless a sign-in is running here. A session that ends with
 * its window stays there: the next visitor may be somebody else.
 */
export function useSignInElsewhere(trying: boolean): void {
  const follow = useEffectEvent(() => {
    const { authed, bootstrapping, bootstrap } = useAuthStore.getState();
    if (trying || authed || bootstrapping || !readStoredRefreshToken()) return;
    useAuthStore.setState({ bootstrapping: true });
    void bootstrap();
  });
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    window.addEventListener('storage', () => follow(), { signal });
    // A page that the browser kept for the way back was told nothing meanwhile.
    window.addEventListener('pageshow', () => follow(), { signal });
    // A browser that was killed after a sign-in has lost it from local storage.
    void restoreLostSessions().then(() => {
      if (!signal.aborted) follow();
    });
    return () => listening.abort();
  }, []);
}
