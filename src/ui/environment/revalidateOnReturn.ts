import { useEffect, useEffectEvent } from 'react';
import { everyMinute } from '#base/everyMinute.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { onNewDay } from './newDay.ts';

const leastIntervalMs = 30_000;

interface Keeping {
  /** Also refreshes once a minute while the page is visible, for content that other people change. */
  eachMinute?: boolean;
}

/**
 * Calls `refresh` when the user returns to the page, but at most every 30 seconds. While the page is visible, `refresh`
 * is also called when the network is back or a new day begins. Returns a function that stops this.
 */
export function revalidateOnReturn(
  canRefresh: () => boolean,
  refresh: () => Promise<unknown>,
  { eachMinute = false }: Keeping = {},
): () => void {
  const isSameSession = sessionGuard();
  let last = Date.now();
  /** The running refresh. */
  let refreshing: Promise<void> | undefined;
  const ended = new AbortController();
  const { signal } = ended;
  const isWanted = () =>
    !signal.aborted && isSameSession() && !document.hidden && navigator.onLine && canRefresh();

  async function run(): Promise<void> {
    try {
      // Let other listeners of the same event run first, because they may start loading or end the session.
      await Promise.resolve();
      if (isWanted()) await refresh();
    } catch {
      // Ignore the failure, because the next return to the page tries again.
    }
    refreshing = undefined;
  }
  function refreshNow(): void {
    if (refreshing || !isWanted()) return;
    last = Date.now();
    refreshing = run();
  }
  function refreshIfOld(): void {
    if (Date.now() - last >= leastIntervalMs) refreshNow();
  }
  /** Refreshes even if the last refresh was recent, because that refresh may have begun before the network was back. */
  async function refreshAfterReconnect(): Promise<void> {
    await refreshing;
    refreshNow();
  }

  window.addEventListener('online', () => void refreshAfterReconnect(), { signal });
  onFocusOrReconnect(refreshIfOld, signal);
  const stopDays = onNewDay(refreshNow);
  const stopBeats = eachMinute ? everyMinute(refreshIfOld) : undefined;
  return () => {
    ended.abort();
    stopDays();
    stopBeats?.();
  };
}

/** Keeps the data of a component up to date while the component is mounted. */
export function useRevalidation(
  refresh: () => Promise<unknown>,
  { canRefresh = () => true, eachMinute }: Keeping & { canRefresh?: () => boolean } = {},
): void {
  const latestRefresh = useEffectEvent(refresh);
  const latestCheck = useEffectEvent(canRefresh);
  useEffect(
    () =>
      revalidateOnReturn(
        () => latestCheck(),
        () => latestRefresh(),
        { eachMinute },
      ),
    [eachMinute],
  );
}
