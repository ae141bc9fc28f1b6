import { useEffect, useState } from 'react';

const readingTimeMs = 800;

/** Whether something has stood there long enough to be what a press is meant for. */
export function useIsRead(key: string | undefined): boolean {
  const [read, setRead] = useState<string>();
  useEffect(() => {
    const timer = setTimeout(() => setRead(key), readingTimeMs);
    return () => clearTimeout(timer);
  }, [key]);
  return key === read;
}
