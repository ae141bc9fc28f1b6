import { useCallback, useEffect, useRef } from 'react';
import { onSessionReset } from '#transport/session/generation.ts';

/**
 * Returns a function that returns an abort signal. The signal fires when the component unmounts or the user's session
 * ends. Call the function only in event handlers and effects.
 */
export function useUnmountSignal(): () => AbortSignal {
  const life = useRef<AbortController>(undefined);
  useEffect(() => {
    const begin = () => {
      life.current?.abort();
      life.current = new AbortController();
    };
    begin();
    const unwatch = onSessionReset(begin);
    return () => {
      unwatch();
      life.current?.abort();
    };
  }, []);
  return useCallback(() => life.current!.signal, []);
}
