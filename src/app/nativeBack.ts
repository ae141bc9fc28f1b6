import { useEffect, useEffectEvent } from 'react';
import { backKey } from '#routing/nativeBack.ts';
import { useSoftKeyboardOpen } from '#ui/environment/softKeyboard.ts';

const closed = '[aria-hidden="true"], [hidden], [data-state="closed"]';
const layers = ['dialog', 'alertdialog', 'menu', 'listbox'].map((role) => `[role="${role}"]`);

const hasOpenLayer = (): boolean =>
  [...document.querySelectorAll(layers.join())].some((layer) => !layer.closest(closed));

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
    else if (hasOpenLayer()) pressEscape();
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
