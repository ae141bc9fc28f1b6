/** Matches elements that open above the page. */
export const layers = '[role="dialog"], [role="alertdialog"], [role="menu"]';

/** Focuses an element, even if the Tab key can't reach it. Returns whether the element has the focus now. */
export function focusOn(element: HTMLElement): boolean {
  if (element.tabIndex < 0) element.tabIndex = -1;
  element.focus({ preventScroll: true });
  return document.activeElement === element;
}
