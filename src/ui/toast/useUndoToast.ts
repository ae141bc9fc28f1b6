import { useCallback } from 'react';
import { t } from '#i18n/texts.ts';
import { useToast } from './useToast.ts';

interface UndoableChange {
  /**
   * Returns the current version of the object that was changed. Undefined if the object no longer exists or is being
   * changed again.
   */
  current: () => { etag?: string } | undefined;
  /** Shown instead of the undo if somebody else has changed the object since. */
  outdated: string;
  undo: () => Promise<unknown>;
}

/**
 * Returns a function that shows what has changed, with an undo button. The change can be undone only until somebody
 * changes the same object again.
 */
export function useUndoToast(): (message: string, change: UndoableChange) => void {
  const show = useToast();
  return useCallback(
    (message, { current, outdated, undo }) => {
      const changed = current();
      async function takeBack(): Promise<void> {
        if (changed && current()?.etag === changed.etag) await undo();
        else show(outdated, 'info');
      }
      show(message, 'success', { action: { label: t('common.undo'), onClick: takeBack } });
    },
    [show],
  );
}
