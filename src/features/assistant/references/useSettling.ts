import { useEffect, useState } from 'react';

/**
 * How many stretches of an answer may show their citations: none while it is coming, and then one after the other, so that
 * a long one does not hold up the page.
 */
export function useSettling(pending: boolean, stretches: number): number {
  const [settled, setSettled] = useState(pending ? 0 : stretches);
  const isSettling = !pending && settled < stretches;
  useEffect(() => {
    if (!isSettling) return undefined;
    const timer = setTimeout(() => setSettled(settled + 1));
    return () => clearTimeout(timer);
  }, [isSettling, settled]);
  return pending ? 0 : settled;
}
