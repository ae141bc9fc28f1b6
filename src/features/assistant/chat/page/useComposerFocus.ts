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
    // The answer may begin or end while the user types in a dialog, so take the focus from no other text field.
    if (enabled && isWide && !isTextInput(document.activeElement)) focusComposer();
  }, [enabled, isWide, answering]);
}
