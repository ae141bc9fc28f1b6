import { useEffect, useEffectEvent } from 'react';
import { backKey } from '#routing/nativeBack.ts';
import { isWindowOpen } from '#ui/environment/isWindowOpen.ts';
import { useSoftKeyboardOpen } from '#ui/environment/softKeyboard.ts';

/** As the key itself would: whatever has the focus hears of it first. */
function pressEscape(): void {
  const key = { key: 'Escape', code: 'Escape', bubbles: true, cancelable: true };
  (document.activeElement ?? document.body).dispatchEvent(new KeyboardEvent('keydown', key));
}

/** Lets the back key close the keyboard, then the topmost window or menu, before any page hears of it. */
export function useNativeBackHandling(): void {
  const keyboardOpen = useSoftKeyboardOpen();
  const handle = useEffectEvent((event: Event) => {
    const focused = document.activeElement;
    if (keyboardOpen && focused instanceof HTMLElement) focused.blur();
    else if (isWindowOpen()) pressEscape();
    else return;
    event.preventDefault();
    event.stopImmediatePropagation();
  });
  useEffect(() => {
    const listener = (event: Event) => handle(event);
    window.addEventListener(backKey, listener, { capture: true });
    return () => window.removeEventListener(backKey, listener, { capture: true });
  }, []);
}

export function NativeBackHandling(): null {
  useNativeBackHandling();
  return null;
}
