import { useCallback, useEffect, useState } from 'react';

/**
 * Returns a flag, and a function that sets the flag for `duration` milliseconds. Another call during this time doesn't
 * extend the time.
 */
export function useBriefFlag(duration: number): [raised: boolean, raise: () => void] {
  const [raised, setRaised] = useState(false);
  useEffect(() => {
    if (!raised) return;
    const timer = setTimeout(() => setRaised(false), duration);
    return () => clearTimeout(timer);
  }, [raised, duration]);
  return [raised, useCallback(() => setRaised(true), [])];
}
