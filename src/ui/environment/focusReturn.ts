import { useCallback, useState } from 'react';

const linkOrButton = 'a[href], button:not([tabindex="-1"])';

/** Where focus should go back to once a popup that was opened from the element closes. */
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

/** What was chosen in a menu or a panel goes away together with it. */
function triggerOfPopupAround(element: HTMLElement): HTMLElement | null {
  const label = element.closest('[role="menu"]')?.getAttribute('aria-labelledby');
  if (label) return document.getElementById(label);
  const panel = element.closest('.vl-popover')?.id;
  return panel ? document.querySelector<HTMLElement>(`[aria-controls="${panel}"]`) : null;
}

/** Focuses the element if it is still in the document, and tells whether it has the focus now. */
export function focusIfConnected(element: HTMLElement | null | undefined): boolean {
  if (!element?.isConnected) return false;
  element.focus({ preventScroll: true });
  return document.activeElement === element;
}

/** Waits until a closing dialog lets go of the focus, and gives it to the element unless it has moved on. */
export function focusOnceFree(target: HTMLElement | undefined): () => void {
  let looks = 0;
  const look = () => {
    looks += 1;
    const focused = document.activeElement;
    // A window that loses what had the focus in it holds it itself.
    if (!focused || focused.contains(target ?? null)) focusIfConnected(target);
    else if (focused.closest('[role="dialog"]') && looks < 16) timer = setTimeout(look, 50);
  };
  let timer = setTimeout(look, 50);
  return () => clearTimeout(timer);
}

/** Remembers what had the focus when a popup opened. The result gives the focus back and tells whether it landed. */
export function useFocusReturn(open: boolean): () => boolean {
  const [opening, setOpening] = useState<{ open: boolean; target?: HTMLElement }>({ open: false });
  // While drawing, since an automatically focused field inside the popup takes the focus before any effect runs.
  if (opening.open !== open) {
    setOpening({ open, target: open ? focusReturnTarget() : opening.target });
  }
  return useCallback(() => {
    setOpening((current) => ({ open: current.open }));
    return focusIfConnected(opening.target);
  }, [opening.target]);
}
