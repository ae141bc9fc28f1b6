import { useEffect, useEffectEvent } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { isSiteReachable } from '#base/isSiteReachable.ts';

const siteCheckMs = 2000;

/** The path that was last reopened automatically. Prevents an endless loop if the page fails again. */
let reopenedPath: string | undefined;

/** Reopens a page whose code couldn't be loaded, as soon as the site is reachable. Without a `failure`, does nothing. */
export function useReopeningOnceOnline(failure: unknown, online: boolean): void {
  const navigate = useNavigate();
  const location = useLocation();
  const reopen = useEffectEvent(() => {
    if (reopenedPath === location.pathname) return;
    reopenedPath = location.pathname;
    void navigate(location, { replace: true, state: location.state });
  });
  useEffect(() => {
    if (!failure) return undefined;
    let isShown = true;
    const timer = setInterval(async () => {
      const isReached = await isSiteReachable();
      if (!isReached) reopenedPath = undefined;
      if (!isReached || !isShown) return;
      clearInterval(timer);
      reopen();
    }, siteCheckMs);
    return () => {
      isShown = false;
      clearInterval(timer);
    };
    // `online` is listed so that the check starts again when the network is back.
  }, [failure, online]);
}
