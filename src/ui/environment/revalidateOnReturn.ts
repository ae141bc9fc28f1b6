import { useEffect, useEffectEvent } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { onNewDay } from './newDay.ts';
import { everyMinute } from '#base/everyMinute.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';

const leastInterval = 30_000;

interface Keeping {
  /** Also refreshes once a minute while the page is visible, for content that other people change. */
  always?: boolean;
}

/**
 * Calls `refresh` when the user returns to the page after 30 seconds or more, when the network is back, and when a new
 * day begins. Returns a function that stops this.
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
      // Let other listeners of the same event run first, because they may start loading or end the session.
      await Promise.resolve();
      if (isWanted()) await refresh();
    } catch {
      // Ignore the failure, because the next return to the page tries again.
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

/** Keeps the data of a component up to date while the component is mounted. */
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
