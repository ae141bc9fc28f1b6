import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import { holdDocument } from '#ui/saving/documentTurns.ts';
import type { SummaryEditing } from './editingContext.ts';
import type { AutosaveController } from '#ui/saving/useAutosave.ts';
import { useKeptWords } from '#ui/saving/useKeptWords.ts';

interface FinishingOptions {
  editing: SummaryEditing;
  autosave: AutosaveController;
  /** The user edits here now. */
  active: boolean;
  onClosed?: () => void;
  /** What was typed could not be saved, and the editor stays open. */
  onUnsaved?: () => void;
}

/** How an editor within a summary ends: saved first, then closed. */
export function useFinishing({
  editing: { document, close, registerFinish },
  autosave,
  active,
  onClosed,
  onUnsaved,
}: FinishingOptions) {
  const { t } = useTranslation();
  const showToast = useToast();
  const keepWords = useKeptWords();
  const [finishing, setFinishing] = useState(false);
  const closing = useRef(false);
  const [once] = useState(() => singleFlight((work: () => Promise<boolean>) => work()));

  const end = (saved: () => Promise<boolean>, isChanged: () => boolean): Promise<boolean> =>
    once(async () => {
      setFinishing(true);
      try {
        if (!(await saved())) {
          onUnsaved?.();
          return false;
        }
        closing.current = true;
        await close(isChanged());
        onClosed?.();
        return true;
      } catch {
        showToast(t('common.saveFailed'), 'error');
        return false;
      } finally {
        closing.current = false;
        setFinishing(false);
      }
    });

  /** Also what is typed in the meantime. */
  const saveAll = async (): Promise<boolean> =>
    (await autosave.flush()) && (!autosave.unsaved() || saveAll());

  /** Tells whether all is saved. */
  async function finish(): Promise<boolean> {
    if (autosave.conflicted()) return false;
    return !active || end(saveAll, autosave.saved);
  }

  const finishNow = useEffectEvent(finish);
  const { document_id: documentId } = document;
  useEffect(() => {
    if (!active) return undefined;
    registerFinish(() => finishNow());
    // A page that is closed has no time left to load how to save.
    void preloadApi(summaryDocumentsApi);
    const release = holdDocument(documentId, () => finishNow());
    return () => {
      registerFinish(undefined);
      release();
    };
  }, [active, documentId, registerFinish]);

  return {
    finishing,
    /** All is saved, and the page is about to show it: too late to type. */
    isClosing: () => closing.current,
    finish: () => void finish(),
    /** Shows what others have written. */
    loadLatest() {
      keepWords(autosave.giveUp(), autosave.forgetWords);
      void end(
        async () => true,
        () => true,
      );
    },
  };
}
