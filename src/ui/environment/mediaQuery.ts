import { useCallback, useSyncExternalStore } from 'react';
import { subscribeMediaChange } from '#ui/palette/mediaChange.ts';

/** Whether the media query matches. The component renders again when this changes. */
export function useMediaQuery(query: string): boolean {
  const subscribe = useCallback(
    (changed: () => void) => subscribeMediaChange(window.matchMedia(query), changed),
    [query],
  );
  return useSyncExternalStore(
    subscribe,
    () => window.matchMedia(query).matches,
    () => false,
  );
}
