import { useEffect, useState } from 'react';

/** How long something must last before the user sees a message about it. */
const usualDelayMs = 500;

/** Whether `active` has been true for some time. Used to show no spinner for work that ends at once. */
export function useLasting(active: boolean, milliseconds = usualDelayMs): boolean {
  const [lasting, setLasting] = useState(false);
  useEffect(() => {
    if (!active) return undefined;
    const timer = setTimeout(() => setLasting(true), milliseconds);
    return () => {
      clearTimeout(timer);
      setLasting(false);
    };
  }, [active, milliseconds]);
  return active && lasting;
}
