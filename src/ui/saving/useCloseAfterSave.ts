import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { singleFlight } from '#base/singleFlight.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { holdDocument } from './documentTurns.ts';
import type { AutosaveController } from './useAutosave.ts';
import { useUnsavedTextToast } from './useUnsavedTextToast.tsx';

/** How the editing of a text has ended. */
export interface EditingResult {
  /** Set when another user has changed the text, so that the page has to load it again. */
  reload: boolean;
  saved: boolean;
}

interface CloseAfterSaveOptions {
  /** Other code can close the editor by this id, see `documentTurns.ts`. */
  documentId: string;
  autosave: AutosaveController;
  /** Whether the user is editing at the moment. */
  active?: boolean;
  /** Whether the text can't be saved as it is. The editor then stays open. */
  isRefused?: () => boolean;
  onClose: (result: EditingResult) => unknown;
  /** Focuses the text that isn't saved. Called when other code couldn't close the editor. */
  focusText: () => void;
  /** Called when the text couldn't be saved. The editor stays open. */
  onUnsaved?: () => void;
}

/** Closes an editor with autosave after all changes have been saved. */
export function useCloseAfterSave({
  documentId,
  autosave,
  active = true,
  isRefused,
  onClose,
  focusText,
  onUnsaved,
}: CloseAfterSaveOptions) {
  const { t } = useTranslation();
  const showToast = useToast();
  const keepWords = useUnsavedTextToast();
  const [finishing, setFinishing] = useState(false);
  const closed = useRef(false);
  const [once] = useState(() => singleFlight((work: () => Promise<boolean>) => work()));

  /** Repeat the save if the user has typed during the last one. */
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

  /** Closes the editor, so that the page shows the changes by other users. Unsaved text is offered to the user. */
  function loadLatest(): void {
    keepWords(autosave.giveUp(), autosave.forgetWords);
    void end(() => close({ reload: true, saved: autosave.saved() }));
  }

  /** Saves all changes and closes the editor. Resolves to whether both were successful. */
  async function finish(): Promise<boolean> {
    if (!active || closed.current) return true;
    // If the text has been deleted, the user has no choice to make, so the editor closes.
    if (autosave.status === 'gone') loadLatest();
    if (autosave.conflicted() || isRefused?.()) return false;
    return end(async () => {
      if (await saveAll()) return close({ reload: false, saved: autosave.saved() });
      onUnsaved?.();
      return false;
    });
  }

  const finishNow = useEffectEvent(async () => {
    const focused = document.activeElement;
    const isFinished = await finish();
    // Saving may have taken long. Don't move the focus if the user is already writing in another field.
    const isElsewhere = document.activeElement !== focused && isTextInput(document.activeElement);
    if (!isFinished && !isElsewhere) focusText();
    return isFinished;
  });
  useEffect(() => {
    if (!active) return undefined;
    closed.current = false;
    return holdDocument(documentId, () => finishNow());
  }, [active, documentId]);

  return {
    finishing,
    /** Whether everything is saved and the editor is closing. The user can't type any more then. */
    isClosed: () => closed.current,
    finish,
    loadLatest,
  };
}
