import { useCallback, useEffect, useRef } from 'react';
import { onSessionReset } from '#transport/session/generation.ts';

/** For events and effects: a signal that fires when the component goes, or the session for which it was drawn ends. */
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
