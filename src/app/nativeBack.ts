import { useEffect, useEffectEvent } from 'react';
import { backKey } from '#routing/nativeBack.ts';
import { isDialogOpen } from '#ui/environment/isDialogOpen.ts';
import { useSoftKeyboardOpen } from '#ui/environment/softKeyboard.ts';
import { closesByEscape } from '#ui/environment/useCloseByEscape.ts';

/** Returns the open popover of a button, such as the sources of a statement. Dialogs are not included. */
const openPanel = (): Element | undefined =>
  [...document.querySelectorAll('[data-anchored-popover]')].find(
    (panel) => panel.getClientRects().length > 0,
  );

/**
 * Fires an Escape key event at the focused element, as the browser would. Without a focused element, the panel receives
 * the event.
 */
function pressEscape(panel: Element = document.body): void {
  const key = { key: 'Escape', code: 'Escape', bubbles: true, cancelable: true };
  const focused = document.activeElement;
  const target = focused && focused !== document.body ? focused : panel;
  target.dispatchEvent(new KeyboardEvent('keydown', key));
}

/**
 * Lets the phone's back key close the software keyboard, or otherwise whatever Escape would close. Pages receive the
 * event only if there is nothing to close.
 */
export function useNativeBackHandling(): void {
  const keyboardOpen = useSoftKeyboardOpen();
  const handle = useEffectEvent((event: Event) => {
    const focused = document.activeElement;
    const panel = openPanel();
    if (keyboardOpen && focused instanceof HTMLElement) focused.blur();
    else if (panel || isDialogOpen() || closesByEscape()) pressEscape(panel);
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
