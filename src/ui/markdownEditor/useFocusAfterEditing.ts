import { type RefObject, useEffect } from 'react';

/**
 * When an editor goes and takes the focus with it, the keyboard goes on from the text that it leaves. `edited` selects
 * that text within the root while it is edited.
 */
export function useFocusAfterEditing(root: RefObject<HTMLElement | null>, edited?: string): void {
  useEffect(() => {
    if (!edited) return undefined;
    const place = root.current!;
    return () => {
      if (document.activeElement !== document.body) return;
      place.querySelector<HTMLElement>(edited)?.focus({ preventScroll: true });
    };
  }, [root, edited]);
}
