import { useEffect, useState } from 'react';

/** How much lower the visible page gets before a keyboard must be the reason. */
const smallestKeyboard = 150;
const typedInputs = ['text', 'search', 'email', 'url', 'tel', 'password', 'number'];

function takesTyping(element: Element | null): boolean {
  if (!(element instanceof HTMLElement) || element.inputMode === 'none') return false;
  if (element.isContentEditable) return true;
  if (element instanceof HTMLTextAreaElement) return !element.disabled && !element.readOnly;
  if (!(element instanceof HTMLInputElement)) return false;
  return !element.disabled && !element.readOnly && typedInputs.includes(element.type);
}

/** Tells whenever the on-screen keyboard may have opened or closed. Gives the end. */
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
    const typing = takesTyping(document.activeElement);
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
  if (takesTyping(document.activeElement)) check();
  return () => following.abort();
}

/** Whether the on-screen keyboard is open. */
export function useSoftKeyboardOpen(): boolean {
  const [open, setOpen] = useState(false);
  useEffect(() => followSoftKeyboard(setOpen), []);
  return open;
}
