import { useCallback, useEffect, useRef } from 'react';

/** Returns a function that tells whether the component is still mounted, for use after an `await`. */
export function useIsMounted(): () => boolean {
  const shown = useRef(false);
  useEffect(() => {
    shown.current = true;
    return () => void (shown.current = false);
  }, []);
  return useCallback(() => shown.current, []);
}
