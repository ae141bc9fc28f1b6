import { useSyncExternalStore } from 'react';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';

/** Whether the browser has a network connection. The component renders again when this changes. */
export function useOnlineState(): boolean {
  return useSyncExternalStore(
    subscribe,
    () => navigator.onLine,
    () => true,
  );
}

function subscribe(changed: () => void) {
  const listening = new AbortController();
  // A sleeping phone may miss the `online` event, so check again when the page gets the focus.
  onFocusOrReconnect(changed, listening.signal);
  window.addEventListener('offline', changed, listening);
  return () => listening.abort();
}
