import { useEffect, useState } from 'react';

const readingTimeMs = 800;

/**
 * Whether the content with this key has been visible long enough to be read. A click before that may be meant for the
 * previous content.
 */
export function useIsRead(key: string | undefined): boolean {
  const [read, setRead] = useState<string>();
  useEffect(() => {
    const timer = setTimeout(() => setRead(key), readingTimeMs);
    return () => clearTimeout(timer);
  }, [key]);
  return key === read;
}
