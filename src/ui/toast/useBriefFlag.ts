import { useCallback, useEffect, useState } from 'react';

/**
 * Returns a flag, and a function that sets the flag for `durationMs`. Another call during this time doesn't extend the
 * time.
 */
export function useBriefFlag(durationMs: number): [raised: boolean, raise: () => void] {
  const [raised, setRaised] = useState(false);
  useEffect(() => {
    if (!raised) return;
    const timer = setTimeout(() => setRaised(false), durationMs);
    return () => clearTimeout(timer);
  }, [raised, durationMs]);
  return [raised, useCallback(() => setRaised(true), [])];
}
