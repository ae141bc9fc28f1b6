import { useEffect } from 'react';
import { onReturn } from '#base/onReturn.ts';

/** Looks again and again while somebody sees the page, and as soon as they come back to it. A failure is made good next time. */
export function usePolling(interval: number | undefined, look: () => Promise<void>): void {
  useEffect(() => {
    if (interval === undefined) return undefined;
    const page = new AbortController();
    let isLooking = false;
    async function lookOnce() {
      if (document.hidden || !navigator.onLine || isLooking) return;
      isLooking = true;
      await look().catch(() => {});
      isLooking = false;
    }
    const timer = setInterval(() => void lookOnce(), interval);
    onReturn(() => void lookOnce(), page.signal);
    return () => {
      clearInterval(timer);
      page.abort();
    };
  }, [interval, look]);
}
