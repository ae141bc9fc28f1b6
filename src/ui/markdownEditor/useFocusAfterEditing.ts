import { type RefObject, useEffect } from 'react';

/**
 * Returns the focus to a text after its editor has closed. `edited` is a selector for the text inside `root`, and
 * undefined while no text is edited.
 */
export function useFocusAfterEditing(root: RefObject<HTMLElement | null>, edited?: string): void {
  useEffect(() => {
    if (!edited) return undefined;
    const container = root.current!;
    return () => {
      if (document.activeElement !== document.body) return;
      container.querySelector<HTMLElement>(edited)?.focus({ preventScroll: true });
    };
  }, [root, edited]);
}
