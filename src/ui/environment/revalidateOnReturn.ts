import { useEffect, useEffectEvent } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { onNewDay } from './newDay.ts';
import { everyMinute } from '#base/everyMinute.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';

const leastInterval = 30_000;

interface Keeping {
  /** Looks once a minute, too: for what others change while somebody reads it. */
  always?: boolean;
}

/**
 * Loads something anew when the user comes back to the page after a while, when the network does, and when a day
 * begins, if it can be done without disturbing anything. Returns what stops it.
 */
export function revalidateOnReturn(
  canRefresh: () => boolean,
  refresh: () => Promise<unknown>,
  { always = false }: Keeping = {},
): () => void {
  const isSameSession = sessionGuard();
  let last = Date.now();
  let refreshing = false;
  const ended = new AbortController();
  const { signal } = ended;
  const isWanted = () =>
    !signal.aborted && isSameSession() && !document.hidden && navigator.onLine && canRefresh();

  async function refreshNow(): Promise<void> {
    if (refreshing || !isWanted()) return;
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
  function refreshIfOld(): void {
    if (Date.now() - last >= leastInterval) void refreshNow();
  }

  onFocusOrReconnect(refreshIfOld, signal);
  const stopDays = onNewDay(() => void refreshNow());
  const stopBeats = always ? everyMinute(refreshIfOld) : undefined;
  return () => {
    ended.abort();
    stopDays();
    stopBeats?.();
  };
}

/** Keeps what a component shows fresh, as long as it stands there. */
export function useRevalidation(
  refresh: () => Promise<unknown>,
  { canRefresh = () => true, always }: Keeping & { canRefresh?: () => boolean } = {},
): void {
  const latestRefresh = useEffectEvent(refresh);
  const latestCheck = useEffectEvent(canRefresh);
  useEffect(
    () =>
      revalidateOnReturn(
        () => latestCheck(),
        () => latestRefresh(),
        { always },
      ),
    [always],
  );
}
