import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { singleFlight } from '#base/singleFlight.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { holdDocument } from './documentTurns.ts';
import type { AutosaveController } from './useAutosave.ts';
import { useUnsavedTextToast } from './useUnsavedTextToast.tsx';

/** How the editing of a text ended. */
export interface EditingResult {
  /** Somebody else has changed the text: it is to be read again. */
  reload: boolean;
  saved: boolean;
}

interface CloseAfterSaveOptions {
  /** The name under which the writers of the same thing take turns. */
  turn: string;
  autosave: AutosaveController;
  /** The user edits here now. */
  active?: boolean;
  /** A text that cannot be stored keeps its editor open. */
  isRefused?: () => boolean;
  onClose: (result: EditingResult) => unknown;
  /** What was typed could not be saved, and the editor stays open. */
  onUnsaved?: () => void;
}

/** How an editor that saves by itself ends: all is saved first, then it closes. */
export function useCloseAfterSave({
  turn,
  autosave,
  active = true,
  isRefused,
  onClose,
  onUnsaved,
}: CloseAfterSaveOptions) {
  const { t } = useTranslation();
  const showToast = useToast();
  const keepWords = useUnsavedTextToast();
  const [finishing, setFinishing] = useState(false);
  const closed = useRef(false);
  const [once] = useState(() => singleFlight((work: () => Promise<boolean>) => work()));

  /** What is typed in the meantime is saved, too. */
  const saveAll = async (): Promise<boolean> =>
    (await autosave.flush()) && (!autosave.unsaved() || saveAll());

  async function close(result: EditingResult): Promise<boolean> {
    closed.current = true;
    try {
      await onClose(result);
    } catch {
      closed.current = false;
      showToast(t('common.saveFailed'), 'error');
    }
    return closed.current;
  }

  const end = (work: () => Promise<boolean>): Promise<boolean> =>
    once(async () => {
      setFinishing(true);
      try {
        return await work();
      } finally {
        setFinishing(false);
      }
    });

  /** Shows what others have written, and leaves the user their own words. */
  function loadLatest(): void {
    keepWords(autosave.giveUp(), autosave.forgetWords);
    void end(() => close({ reload: true, saved: autosave.saved() }));
  }

  /** Tells whether all is saved, and the editor closed. */
  async function finish(): Promise<boolean> {
    if (!active || closed.current) return true;
    // Nothing is left to decide about what was deleted.
    if (autosave.status === 'gone') loadLatest();
    if (autosave.conflicted() || isRefused?.()) return false;
    return end(async () => {
      if (await saveAll()) return close({ reload: false, saved: autosave.saved() });
      onUnsaved?.();
      return false;
    });
  }

  const finishNow = useEffectEvent(finish);
  useEffect(() => {
    if (!active) return undefined;
    closed.current = false;
    return holdDocument(turn, () => finishNow());
  }, [active, turn]);

  return {
    finishing,
    /** All is saved, and the page is about to show it: too late to type. */
    isClosed: () => closed.current,
    finish,
    loadLatest,
  };
}
