import { useEffect } from 'react';
import { focusComposer } from '#ui/environment/focusComposer.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';

/**
 * Focuses the text field when a thread opens, and when an answer begins or ends. Not on phones, where the keyboard
 * would cover the thread.
 */
export function useComposerFocus(enabled: boolean): void {
  const { key, answering } = useActiveThread();
  const isWide = useTabletOrWider();
  useEffect(() => {
    if (enabled && isWide) focusComposer();
  }, [enabled, isWide, key]);
  useEffect(() => {
    // Don't take the focus from another text field, such as one in a dialog, or from text that the user has selected.
    const isBusy = isTextInput(document.activeElement) || getSelection()?.isCollapsed === false;
    if (enabled && isWide && !isBusy) focusComposer();
  }, [enabled, isWide, answering]);
}
