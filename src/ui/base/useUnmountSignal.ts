import { useCallback, useEffect, useRef } from 'react';
import { onSessionReset } from '#transport/session/generation.ts';

/**
 * Returns a function that returns an abort signal. The signal fires when the component unmounts or the user's session
 * ends. Call the function only in event handlers and effects.
 */
export function useUnmountSignal(): () => AbortSignal {
  const life = useRef<AbortController>(undefined);
  useEffect(() => {
    const control = (life.current = new AbortController());
    const end = () => control.abort();
    const unwatch = onSessionReset(end);
    return () => {
      unwatch();
      end();
    };
  }, []);
  return useCallback(() => life.current!.signal, []);
}
