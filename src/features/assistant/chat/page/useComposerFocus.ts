import { useEffect } from 'react';
import { focusComposer } from '#ui/environment/focusComposer.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';

/** Lets the user write at once: in every thread that opens, and after every answer. On phones a keyboard would cover it. */
export function useComposerFocus(enabled: boolean): void {
  const { key, chatting } = useActiveThread();
  const isWide = useTabletOrWider();
  useEffect(() => {
    if (enabled && isWide && !chatting) focusComposer();
  }, [enabled, isWide, chatting, key]);
}
