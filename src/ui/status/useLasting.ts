import { useEffect, useState } from 'react';

/** How long something must go on before it is worth a word, in milliseconds. */
const worthTelling = 500;

/** Whether something has gone on for a while, so that what ends at once is never shown. */
export function useLasting(active: boolean, milliseconds = worthTelling): boolean {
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
