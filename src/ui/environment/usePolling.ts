import { useEffect, useEffectEvent } from 'react';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';

/** How often the current interval is checked, because `intervalAfter` may return another value over time. */
const beatMs = 500;

/**
 * Calls `look` at an interval while the page is visible, and at once when the user returns to the page. `intervalAfter`
 * gets the number of calls since that return. While it returns undefined, `look` isn't called.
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
