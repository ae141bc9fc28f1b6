import { useCallback } from 'react';
import { t } from '#i18n/texts.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useToast } from './useToast.ts';

interface UndoableChange {
  /** The changed thing as it is known now, unless it is gone or just being changed again. */
  current: () => { etag?: string } | undefined;
  /** Said where somebody has changed the same thing since. */
  outdated: string;
  undo: () => Promise<unknown>;
}

/** Says what has been changed, and lets the user take it back while nobody else has changed it. */
export function useUndoToast(): (told: string, change: UndoableChange) => void {
  const show = useToast();
  return useCallback(
    (told, { current, outdated, undo }) => {
      const isSameSession = sessionGuard();
      const changed = current();
      async function takeBack(): Promise<void> {
        if (!isSameSession()) return;
        if (changed && current()?.etag === changed.etag) await undo();
        else show(outdated, 'info');
      }
      show(told, 'success', { action: { label: t('common.undo'), onClick: takeBack } });
    },
    [show],
  );
}
