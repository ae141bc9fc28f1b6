import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { useReleaseUpdateStore } from './releaseStore.ts';

const checkIntervalMs = 60_000;

/** Looks for new releases regularly while the page is visible. Returns a function that stops this. */
export function startReleaseChecks(): () => void {
  const check = () => {
    if (!document.hidden && navigator.onLine) useReleaseUpdateStore.getState().checkAutomatically();
  };
  const timer = setInterval(check, checkIntervalMs);
  const listening = new AbortController();
  onFocusOrReconnect(check, listening.signal);
  check();
  return () => {
    clearInterval(timer);
    listening.abort();
  };
}
