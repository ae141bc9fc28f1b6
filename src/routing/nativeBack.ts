import { useEffect, useEffectEvent } from 'react';

/** How the native shells hand the back key to the page. Whoever prevents the default has claimed it. */
export const backKey = 'vorlane:native-back';

/** Runs the action for a back key that nothing else has claimed. */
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
