import { useEffect } from 'react';
import { focusComposer } from '#ui/environment/focusComposer.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';
import { useThreadBusy } from '../threads/useThreadBusy.ts';

/**
 * Focuses the text field when a question is sent. On the page of a thread, also when the thread opens and when an answer
 * ends. Not on phones, where the keyboard would cover the thread.
 */
export function useComposerFocus(isThreadPage: boolean): void {
  const { key } = useActiveThread();
  const isBusy = useThreadBusy();
  const isWide = useTabletOrWider();
  useEffect(() => {
    if (isThreadPage && isWide) focusComposer();
  }, [isThreadPage, isWide, key]);
  useEffect(() => {
    // Don't take the focus from another text field, such as one in a dialog, or from text that the user has selected.
    const isInUse = isTextInput(document.activeElement) || getSelection()?.isCollapsed === false;
    if ((isThreadPage || isBusy) && isWide && !isInUse) focusComposer();
  }, [isThreadPage, isWide, isBusy]);
}
