import { useCallback, useEffect, useState } from 'react';

/** A flag that falls by itself after the given milliseconds; raising it again meanwhile does not extend it. */
export function useBriefFlag(duration: number): [raised: boolean, raise: () => void] {
  const [raised, setRaised] = useState(false);
  useEffect(() => {
    if (!raised) return;
    const timer = setTimeout(() => setRaised(false), duration);
    return () => clearTimeout(timer);
  }, [raised, duration]);
  return [raised, useCallback(() => setRaised(true), [])];
}
