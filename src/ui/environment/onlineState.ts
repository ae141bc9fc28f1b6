import { useSyncExternalStore } from 'react';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';

/** Whether the browser has a network; the component follows its changes. */
export function useOnlineState(): boolean {
  return useSyncExternalStore(
    subscribe,
    () => navigator.onLine,
    () => true,
  );
}

function subscribe(changed: () => void) {
  const listening = new AbortController();
  // A phone may sleep through the event.
  onFocusOrReconnect(changed, listening.signal);
  window.addEventListener('offline', changed, listening);
  return () => listening.abort();
}
