import { useEffect, useEffectEvent } from 'react';
import { useSoftKeyboardOpen } from '#ui/environment/softKeyboard.ts';

/** How the native shells hand the back key to the page. Whoever prevents the default has claimed it. */
const backKey = 'vorlane:native-back';
const closed = '[aria-hidden="true"], [hidden], [data-state="closed"]';
const layers = ['dialog', 'alertdialog', 'menu', 'listbox'].map((role) => `[role="${role}"]`);

const hasOpenLayer = (): boolean =>
  [...document.querySelectorAll(layers.join())].some((layer) => !layer.closest(closed));

function pressEscape(): void {
  const key = { key: 'Escape', code: 'Escape', bubbles: true, cancelable: true };
  document.dispatchEvent(new KeyboardEvent('keydown', key));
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
