import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';

/**
 * Calls `onRead` once the notice has been visible for this number of seconds in total. Returns the `ref` for the
 * notice.
 */
export function useReadFor<Notice extends HTMLElement>(
  seconds: number | undefined,
  onRead: () => void,
): RefObject<Notice | null> {
  const notice = useRef<Notice>(null);
  const isRead = useEffectEvent(onRead);
  useEffect(() => {
    if (seconds === undefined) return undefined;
    let secondsLeft = seconds;
    const clock = setInterval(() => {
      if (document.hidden || !notice.current?.getClientRects().length) return;
      secondsLeft -= 1;
      if (secondsLeft === 0) isRead();
    }, 1000);
    return () => clearInterval(clock);
  }, [seconds]);
  return notice;
}
