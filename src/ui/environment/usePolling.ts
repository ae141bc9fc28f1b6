import { useEffect, useEffectEvent } from 'react';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';

/** How often the wanted interval is asked for: it changes as time goes by. */
const beatMs = 500;

/**
 * Looks again and again while somebody sees the page, and as soon as they come back to it. A failure is made good next
 * time. Without an interval, nobody looks.
 */
export function usePolling(intervalNow: () => number | undefined, look: () => Promise<void>): void {
  const interval = useEffectEvent(intervalNow);
  useEffect(() => {
    const page = new AbortController();
    let isLooking = false;
    let lookedAt = Date.now();
    async function lookOnce() {
      if (document.hidden || !navigator.onLine || isLooking) return;
      isLooking = true;
      await look().catch(() => {});
      lookedAt = Date.now();
      isLooking = false;
    }
    const timer = setInterval(() => {
      if (Date.now() - lookedAt >= (interval() ?? Infinity)) void lookOnce();
    }, beatMs);
    onFocusOrReconnect(() => {
      if (interval() !== undefined) void lookOnce();
    }, page.signal);
    return () => {
      clearInterval(timer);
      page.abort();
    };
  }, [look]);
}
