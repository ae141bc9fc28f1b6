import { useEffect } from 'react';
import { focusComposer } from '#ui/environment/focusComposer.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';

/** Lets the user write at once: in every thread that opens, and with every question and answer. On phones a keyboard would cover it. */
export function useComposerFocus(enabled: boolean): void {
  const { key, answering } = useActiveThread();
  const isWide = useTabletOrWider();
  useEffect(() => {
    if (enabled && isWide) focusComposer();
  }, [enabled, isWide, key]);
  useEffect(() => {
    // An answer comes when it likes: also while the user fills in a dialog.
    if (enabled && isWide && !isTextInput(document.activeElement)) focusComposer();
  }, [enabled, isWide, answering]);
}
