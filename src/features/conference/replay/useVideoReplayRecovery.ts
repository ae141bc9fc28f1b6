import { useEffect, useState } from 'react';

/** A video that makes no progress for this time gets new addresses. */
const stallMs = 12_000;

/**
 * Returns whether the video waits for data. Calls `mediaError` if it waits too long while the page is visible.
 */
export function useVideoReplayRecovery(
  element: HTMLMediaElement | undefined,
  mediaError: () => void,
): boolean {
  const [isWaiting, setWaiting] = useState(false);
  useEffect(() => {
    if (!element) return undefined;
    let timer: ReturnType<typeof setTimeout>;
    function stopWaiting(): void {
      clearTimeout(timer);
      setWaiting(false);
    }
    function wait(): void {
      clearTimeout(timer);
      setWaiting(true);
      const { currentTime } = element!;
      timer = setTimeout(() => {
        const isStalled = !element!.paused && element!.currentTime === currentTime;
        if (isStalled && document.visibilityState === 'visible') mediaError();
      }, stallMs);
    }
    const removal = new AbortController();
    for (const event of ['loadstart', 'waiting', 'seeking'])
      element.addEventListener(event, wait, removal);
    for (const event of ['canplay', 'playing', 'seeked', 'pause', 'error'])
      element.addEventListener(event, stopWaiting, removal);
    return () => {
      removal.abort();
      stopWaiting();
    };
  }, [element, mediaError]);
  return isWaiting;
}
