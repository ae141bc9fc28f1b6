import { useEffect, useEffectEvent } from 'react';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';

/** How often the wanted interval is asked for: it changes as time goes by. */
const beatMs = 500;

/**
 * Looks again and again while somebody sees the page, and as soon as they come back to it. A failure is made good next
 * time. Without an interval, nobody looks. The interval may depend on the number of looks since the user came back.
 */
export function usePolling(
  intervalAfter: (looks: number) => number | undefined,
  look: () => Promise<void>,
): void {
  const interval = useEffectEvent(intervalAfter);
  useEffect(() => {
    const page = new AbortController();
    let isLooking = false;
    let lookedAt = Date.now();
    let looks = 0;
    async function lookOnce() {
      if (document.hidden || !navigator.onLine || isLooking) return;
      isLooking = true;
      looks += 1;
      await look().catch(() => {});
      lookedAt = Date.now();
      isLooking = false;
    }
    const timer = setInterval(() => {
      if (Date.now() - lookedAt >= (interval(looks) ?? Infinity)) void lookOnce();
    }, beatMs);
    onFocusOrReconnect(() => {
      looks = 0;
      if (interval(looks) !== undefined) void lookOnce();
    }, page.signal);
    return () => {
      clearInterval(timer);
      page.abort();
    };
  }, [look]);
}
