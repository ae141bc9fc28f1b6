import { useEffect, useEffectEvent, useRef } from 'react';

/**
 * Tells of a press outside of what is open. The elements that belong to it take the result as their attributes; so do the
 * menus and windows opened from them, wherever in the page these stand.
 */
export function useOutsidePress(open: boolean, onPress: () => void) {
  const isInside = useRef(false);
  const notice = useEffectEvent((target: EventTarget | null) => {
    const inside = isInside.current;
    isInside.current = false;
    // While a menu is open the page takes no press, and the document gets it.
    if (!inside && target !== document.documentElement) onPress();
  });
  useEffect(() => {
    if (!open) return undefined;
    const listener = ({ target }: Event) => notice(target);
    document.addEventListener('pointerdown', listener);
    return () => document.removeEventListener('pointerdown', listener);
  }, [open]);
  return {
    onPointerDownCapture() {
      isInside.current = true;
    },
  };
}
