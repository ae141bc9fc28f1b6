import { useEffect, useState } from 'react';
import { isTextInput } from './isTextInput.ts';

/** If the visible height shrinks by this many pixels, the on-screen keyboard must be the reason. */
const smallestKeyboard = 150;

const wantsKeyboard = (element: Element | null): boolean =>
  isTextInput(element) && element.inputMode !== 'none';

/** Calls `report` whenever the on-screen keyboard may have opened or closed. Returns a function that stops this. */
function followSoftKeyboard(report: (open: boolean) => void): (() => void) | undefined {
  const viewport = window.visualViewport;
  if (!viewport) return undefined;
  const visibleHeight = () => viewport.height * viewport.scale;
  let fullHeight = 0;
  let width = 0;

  function check() {
    if (!fullHeight) {
      fullHeight = Math.max(window.innerHeight, visibleHeight());
      width = window.innerWidth;
    }
    const height = visibleHeight();
    const typing = wantsKeyboard(document.activeElement);
    if (!typing || window.innerWidth !== width || height > fullHeight) fullHeight = height;
    width = window.innerWidth;
    report(typing && fullHeight - height > smallestKeyboard);
  }

  function startOver() {
    fullHeight = visibleHeight();
    width = window.innerWidth;
    report(false);
  }

  const listening = new AbortController();
  const { signal } = listening;
  viewport.addEventListener('resize', check, { signal });
  document.addEventListener('focusin', check, { signal });
  // `document.activeElement` changes only after this event.
  document.addEventListener('focusout', () => queueMicrotask(check), { signal });
  window.addEventListener('orientationchange', startOver, { signal });
  // Check now only if a text field has the focus. Otherwise the keyboard can't be open, and measuring the page would
  // slow down its first render.
  if (isTextInput(document.activeElement)) check();
  return () => listening.abort();
}

export function useSoftKeyboardOpen(): boolean {
  const [open, setOpen] = useState(false);
  useEffect(() => followSoftKeyboard(setOpen), []);
  return open;
}

/** How long a press on a button may take. The keyboard already closes when the press begins. */
const longestPressMs = 300;

/**
 * Whether the page should use the layout for an open on-screen keyboard. This stays true for a short time after the
 * keyboard has closed, so that buttons don't move while they are being pressed.
 */
export function useRoomForKeyboard(): boolean {
  const open = useSoftKeyboardOpen();
  const [wasOpened, setWasOpened] = useState(false);
  if (open && !wasOpened) setWasOpened(true);
  useEffect(() => {
    if (open) return undefined;
    const timer = setTimeout(() => setWasOpened(false), longestPressMs);
    return () => clearTimeout(timer);
  }, [open]);
  return open || wasOpened;
}
