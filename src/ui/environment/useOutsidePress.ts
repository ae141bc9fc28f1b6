import { type PointerEvent, useEffect, useEffectEvent, useRef } from 'react';

/**
 * Calls `onPress` when the user presses outside an open element. Spread the result on every element that counts as
 * inside.
 */
export function useOutsidePress(open: boolean, onPress: () => void) {
  const insidePress = useRef<Event>(undefined);
  const notice = useEffectEvent((event: Event) => {
    // While a modal menu is open, a press on the page has the root element as its target. Such a press closes only the
    // menu.
    if (event !== insidePress.current && event.target !== document.documentElement) onPress();
  });
  useEffect(() => {
    if (!open) return undefined;
    const listener = (event: Event) => notice(event);
    document.addEventListener('pointerdown', listener);
    return () => document.removeEventListener('pointerdown', listener);
  }, [open]);
  return {
    onPointerDownCapture({ nativeEvent }: PointerEvent) {
      insidePress.current = nativeEvent;
    },
  };
}
