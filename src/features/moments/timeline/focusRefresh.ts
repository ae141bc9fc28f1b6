import { sessionGuard } from '#transport/session/generation.ts';
import { onReturn } from '#ui/environment/onReturn.ts';

const leastInterval = 30_000;

/**
 * Loads a page anew when the user comes back to it after a while, if it can be done without disturbing anything. Gives
 * what ends it.
 */
export function installFocusRefresh(
  canRefresh: () => boolean,
  refresh: () => Promise<unknown>,
): () => void {
  const isSameSession = sessionGuard();
  let last = Date.now();
  let refreshing = false;
  const ended = new AbortController();
  const { signal } = ended;
  const isWanted = () =>
    !signal.aborted && isSameSession() && document.visibilityState === 'visible' && canRefresh();

  async function refreshIfOld() {
    if (refreshing || Date.now() - last < leastInterval || !isWanted()) return;
    last = Date.now();
    refreshing = true;
    try {
      // What else listens to the same event may load, or end the session.
      await Promise.resolve();
      if (isWanted()) await refresh();
    } catch {
      // The next return tries again.
    }
    refreshing = false;
  }

  onReturn(() => void refreshIfOld(), signal);
  return () => ended.abort();
}
