/*
 * Remembers the row that last received the focus and watches the list for removed nodes. Once that
 * row has left the page, the record of its removal tells which nodes were beside it, and the focus
 * goes to a control there. A new request first cancels one that is still waiting.
 */
import { useEffect, type RefObject } from 'react';
import { focusOnceFree } from '#ui/environment/focusReturn.ts';

const control = 'a[href], button:not(:disabled)';

/** Moves the focus to a neighbouring row when the focused row is removed, or to the list itself if it is empty. */
export function useFocusBesideRemoved(list: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const element = list.current!;
    let row: Element | null = null;
    let stopWaiting = () => {};

    const remember = ({ target }: FocusEvent) => {
      row = (target as Element).closest('li, [role="listitem"]');
    };
    const observer = new MutationObserver((changes) => {
      if (!row || row.isConnected) return;
      const removal = changes.find(({ removedNodes }) =>
        [...removedNodes].some((node) => node.contains(row)),
      );
      row = null;
      // The order is the preference: the node after the removed one, the node before it, then the
      // first control anywhere in the list.
      const beside = [removal?.nextSibling, removal?.previousSibling, element];
      stopWaiting();
      stopWaiting = focusOnceFree(beside.map(firstControl).find(Boolean) ?? focusable(element));
    });
    element.addEventListener('focusin', remember);
    observer.observe(element, { childList: true, subtree: true });
    return () => {
      element.removeEventListener('focusin', remember);
      observer.disconnect();
      stopWaiting();
    };
  }, [list]);
}

function firstControl(container: Node | null | undefined): HTMLElement | null {
  if (!(container instanceof HTMLElement) || !container.isConnected) return null;
  return container.matches(control) ? container : container.querySelector(control);
}

function focusable(list: HTMLElement): HTMLElement {
  // With -1, a script can focus the list, but Tab doesn't stop at it.
  list.tabIndex = -1;
  return list;
}
