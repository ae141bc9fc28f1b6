import { useEffect, useEffectEvent } from 'react';

/** The event that native shells fire for the back key. A listener that handles the event calls `preventDefault`. */
export const backKey = 'vorlane:native-back';

/** Runs the action when the back key is pressed and no other listener has handled it. */
export function useNativeBackAction(enabled: boolean, action: () => void): void {
  const run = useEffectEvent(action);
  useEffect(() => {
    if (!enabled) return undefined;
    const listener = (event: Event) => {
      if (event.defaultPrevented) return;
      event.preventDefault();
      run();
    };
    window.addEventListener(backKey, listener);
    return () => window.removeEventListener(backKey, listener);
  }, [enabled]);
}
