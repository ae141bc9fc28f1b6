import { useReleaseUpdateStore } from './releaseStore.ts';

const checkInterval = 60_000;

/** Looks for a new release while somebody may see it. Gives what ends it. */
export function startReleaseChecks(): () => void {
  const check = () => {
    if (!document.hidden && navigator.onLine) useReleaseUpdateStore.getState().checkAutomatically();
  };
  const timer = setInterval(check, checkInterval);
  const listening = new AbortController();
  window.addEventListener('focus', check, listening);
  window.addEventListener('online', check, listening);
  document.addEventListener('visibilitychange', check, listening);
  check();
  return () => {
    clearInterval(timer);
    listening.abort();
  };
}
