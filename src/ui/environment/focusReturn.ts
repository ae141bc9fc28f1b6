import { useCallback, useState } from 'react';
import { focusOn } from './focusOn.ts';

const linkOrButton = 'a[href], button:not([tabindex="-1"])';

/** Returns the element that should get the focus when a popup closes that was opened from `element`. */
export function focusReturnTarget(
  element: Element | null | undefined = globalThis.document?.activeElement,
): HTMLElement | undefined {
  if (!(element instanceof HTMLElement) || element === document.body) return undefined;
  const target = triggerOfPopupAround(element) ?? element;
  if (target.tabIndex >= 0) return target;
  return (
    target.closest('li, [role="listitem"]')?.querySelector<HTMLElement>(linkOrButton) ?? target
  );
}

/**
 * Returns the button that opened the menu or panel around the element. The menu closes together with its items, so they
 * can't get the focus back.
 */
function triggerOfPopupAround(element: HTMLElement): HTMLElement | null {
  const label = element.closest('[role="menu"]')?.getAttribute('aria-labelledby');
  if (label) return document.getElementById(label);
  const panel = element.closest('.vl-popover')?.id;
  return panel ? document.querySelector<HTMLElement>(`[aria-controls="${panel}"]`) : null;
}

/** Focuses the element if it is still in the document. Returns whether the element has the focus now. */
export function focusIfConnected(element: HTMLElement | null | undefined): boolean {
  if (!element?.isConnected) return false;
  element.focus({ preventScroll: true });
  return document.activeElement === element;
}

/**
 * Focuses the element once a closing dialog has released the focus, unless the focus has moved elsewhere. If the element
 * has been deleted or disabled in the meantime, its row, list or section gets the focus, so that Tab continues there.
 * Returns a function that cancels this.
 */
export function focusOnceFree(target: HTMLElement | undefined): () => void {
  const places = ['*', 'li', 'ul', 'section'].map((place) => target?.closest<HTMLElement>(place));
  let looks = 0;
  const look = () => {
    looks += 1;
    const next = places.find((place) => place?.isConnected && !place.matches(':disabled'));
    const focused = document.activeElement;
    // The target may take the focus from an element around it, such as a dialog whose focused element was removed.
    if (next && (!focused || focused.contains(next))) focusOn(next);
    else if (focused?.closest('[role="dialog"]') && looks < 16) timer = setTimeout(look, 50);
  };
  let timer = setTimeout(look, 50);
  return () => clearTimeout(timer);
}

/**
 * Remembers which element has the focus when a popup opens. Returns a function that focuses this element again and
 * returns whether that worked.
 */
export function useFocusReturn(open: boolean): () => boolean {
  const [opening, setOpening] = useState<{ open: boolean; target?: HTMLElement }>({ open: false });
  // Read the focus during rendering. A field with `autoFocus` in the popup takes the focus before any effect runs.
  if (opening.open !== open) {
    setOpening({ open, target: open ? focusReturnTarget() : opening.target });
  }
  return useCallback(() => {
    setOpening((current) => ({ open: current.open }));
    return focusIfConnected(opening.target);
  }, [opening.target]);
}
