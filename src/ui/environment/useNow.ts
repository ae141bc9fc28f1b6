import { useEffect, useState } from 'react';

/** The time in milliseconds, looked up every second or so often. Without an interval it stands still. */
export function useNow(interval: number | undefined = 1000): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (interval === undefined) return undefined;
    const timer = setInterval(() => setNow(Date.now()), interval);
    return () => clearInterval(timer);
  }, [interval]);
  return now;
}
