import { useEffect, useState } from 'react';

/**
 * A new number each time that the page is shown again or back online, and 0 while it is hidden. Where the host lets
 * hidden pages run, nothing changes.
 */
export function useAwake(sleepsWhenHidden: boolean): number {
  const [wakes, setWakes] = useState(1);
  const [hidden, setHidden] = useState(() => document.hidden);
  useEffect(() => {
    if (!sleepsWhenHidden) return undefined;
    const page = new AbortController();
    const { signal } = page;
    const wake = () => {
      if (document.hidden) return;
      setHidden(false);
      setWakes((count) => count + 1);
    };
    document.addEventListener('visibilitychange', () => setHidden(document.hidden), { signal });
    window.addEventListener('pageshow', wake, { signal });
    window.addEventListener('online', wake, { signal });
    return () => page.abort();
  }, [sleepsWhenHidden]);
  return sleepsWhenHidden && hidden ? 0 : wakes;
}
