import { useCallback } from 'react';
import { t } from '#texts/texts.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useToast } from './useToast.ts';

interface UndoableChange {
  /** Whether nobody has changed the same thing since. */
  isLast: () => boolean;
  /** Said where somebody has. */
  outdated: string;
  undo: () => Promise<unknown>;
}

/** Says what has been changed, and lets the user take it back. */
export function useUndoToast(): (told: string, change: UndoableChange) => void {
  const show = useToast();
  return useCallback(
    (told, { isLast, outdated, undo }) => {
      const isSameSession = sessionGuard();
      async function takeBack(): Promise<void> {
        if (!isSameSession()) return;
        if (isLast()) await undo();
        else show(outdated, 'info');
      }
      show(told, 'success', { action: { label: t('common.undo'), onClick: takeBack } });
    },
    [show],
  );
}
