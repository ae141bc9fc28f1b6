import { type PointerEvent, useEffect, useEffectEvent, useRef } from 'react';

/**
 * Tells of a press outside of what is open. The elements that belong to it take the result as their attributes; so do the
 * menus and windows opened from them, wherever in the page these stand.
 */
export function useOutsidePress(open: boolean, onPress: () => void) {
  const insidePress = useRef<Event>(undefined);
  const notice = useEffectEvent((event: Event) => {
    // While a menu is open the page takes no press, and the document gets it.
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
