import { useEffect, useState } from 'react';
import { isTextInput } from './isTextInput.ts';

/** How much lower the visible page gets before a keyboard must be the reason. */
const smallestKeyboard = 150;

const wantsKeyboard = (element: Element | null): boolean =>
  isTextInput(element) && element.inputMode !== 'none';

/** Tells whenever the on-screen keyboard may have opened or closed. Returns what stops it. */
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

  const following = new AbortController();
  const { signal } = following;
  viewport.addEventListener('resize', check, { signal });
  document.addEventListener('focusin', check, { signal });
  // Only after this event has the focus moved.
  document.addEventListener('focusout', () => queueMicrotask(check), { signal });
  window.addEventListener('orientationchange', startOver, { signal });
  // To measure a page that is just being drawn would lay it out once more, and nobody types in it yet.
  if (isTextInput(document.activeElement)) check();
  return () => following.abort();
}

/** Whether the on-screen keyboard is open. */
export function useSoftKeyboardOpen(): boolean {
  const [open, setOpen] = useState(false);
  useEffect(() => followSoftKeyboard(setOpen), []);
  return open;
}

/** How long a press may take, in milliseconds. It takes the focus from the text, and the keyboard goes after it. */
const longestPress = 300;

/** Whether the page leaves its lower end to the keyboard. Nothing moves under the finger that presses a button. */
export function useRoomForKeyboard(): boolean {
  const open = useSoftKeyboardOpen();
  const [kept, setKept] = useState(false);
  if (open && !kept) setKept(true);
  useEffect(() => {
    if (open) return undefined;
    const timer = setTimeout(() => setKept(false), longestPress);
    return () => clearTimeout(timer);
  }, [open]);
  return open || kept;
}
