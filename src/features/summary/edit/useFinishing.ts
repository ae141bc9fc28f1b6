import { useEffect, useEffectEvent } from 'react';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import type { AutosaveController } from '#ui/saving/useAutosave.ts';
import { useCloseAfterSave } from '#ui/saving/useCloseAfterSave.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import type { SummaryEditing } from './editingContext.ts';

interface FinishingOptions {
  editing: SummaryEditing;
  autosave: AutosaveController;
  /** The user edits here now. */
  active: boolean;
  /** What was typed gives way to what others have written. */
  onGivenUp?: () => void;
  /** A text that cannot be stored keeps its editor open. */
  isRefused?: () => boolean;
  onUnsaved?: () => void;
}

/** How an editor within a summary ends. Whoever goes on to another section ends it, too. */
export function useFinishing({
  editing: { document, close, registerFinish },
  active,
  onGivenUp,
  ...options
}: FinishingOptions) {
  const ending = useCloseAfterSave({
    ...options,
    active,
    turn: document.document_id,
    async onClose({ reload, saved }) {
      await close(reload || saved);
      if (reload) onGivenUp?.();
    },
  });
  const finishNow = useEffectEvent(ending.finish);
  useEffect(() => {
    if (!active) return undefined;
    registerFinish(() => finishNow());
    // A page that is closed has no time left to load how to save.
    void preloadApi(summaryDocumentsApi);
    return () => registerFinish(undefined);
  }, [active, registerFinish]);
  return ending;
}
