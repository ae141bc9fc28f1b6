import { useCallback, useEffect, useRef } from 'react';

/** Tells whoever comes back from a wait whether the component is still there. */
export function useIsMounted(): () => boolean {
  const shown = useRef(false);
  useEffect(() => {
    shown.current = true;
    return () => void (shown.current = false);
  }, []);
  return useCallback(() => shown.current, []);
}
