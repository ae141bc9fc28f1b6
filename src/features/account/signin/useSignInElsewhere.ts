import { useEffect, useEffectEvent } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { hasRestorableSession, restoreLostSessions } from '#transport/session/tokens.ts';

/** Takes up the session that the visitor has begun before, or begins in another window, unless a way in is being tried here. */
export function useSignInElsewhere(trying: boolean): void {
  const follow = useEffectEvent(() => {
    const { authed, bootstrapping, bootstrap } = useAuthStore.getState();
    if (trying || authed || bootstrapping || !hasRestorableSession()) return;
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
