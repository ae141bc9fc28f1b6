import { useEffect, useState } from 'react';

/**
 * A new number each time that the page is back online or shown again, and 0 while it is hidden. Where the host lets
 * hidden pages run, only the network counts.
 */
export function useAwake(sleepsWhenHidden: boolean): number {
  const [wakes, setWakes] = useState(1);
  const [hidden, setHidden] = useState(() => document.hidden);
  useEffect(() => {
    const page = new AbortController();
    const { signal } = page;
    const wake = () => {
      if (document.hidden && sleepsWhenHidden) return;
      setHidden(false);
      setWakes((count) => count + 1);
    };
    window.addEventListener('online', wake, { signal });
    if (sleepsWhenHidden) {
      document.addEventListener('visibilitychange', () => setHidden(document.hidden), { signal });
      window.addEventListener('pageshow', wake, { signal });
    }
    return () => page.abort();
  }, [sleepsWhenHidden]);
  return sleepsWhenHidden && hidden ? 0 : wakes;
}
