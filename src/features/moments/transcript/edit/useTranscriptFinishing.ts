import { useEffect, useEffectEvent, useRef } from 'react';
import { holdDocument } from '#features/summary/documents/documentTurns.ts';
import type { AutosaveController } from '#features/summary/edit/useAutosave.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { transcriptsApi } from '#records/transcripts/api.ts';
import { transcriptTurn } from './transcriptSaver.ts';

/** How the editing of a text ended. */
export interface InlineEditResult {
  /** Somebody else has changed the text: it is to be read again. */
  reload: boolean;
  saved: boolean;
}

interface FinishingOptions {
  momentId: number;
  autosave: AutosaveController;
  /** What is written now. */
  readText: () => string;
  /** A text that is refused keeps its editor open. */
  isRefused: () => boolean;
  onClose: (result: InlineEditResult) => unknown;
  onUnsaved?: () => void;
}

/** Ends an editor of the transcript: all is saved first. Tells whether it has ended. */
export function useTranscriptFinishing({
  momentId,
  autosave,
  readText,
  isRefused,
  onClose,
  onUnsaved,
}: FinishingOptions): () => Promise<boolean> {
  const closing = useRef<Promise<boolean>>(undefined);

  async function saveAll(): Promise<boolean> {
    let saved: string;
    do {
      saved = readText();
      if (!(await autosave.flush())) return false;
      // The user may have written on meanwhile.
    } while (readText() !== saved);
    return true;
  }
  async function close(): Promise<boolean> {
    if (await saveAll().catch(() => false)) {
      await onClose({ reload: false, saved: autosave.saved() });
      return true;
    }
    closing.current = undefined;
    onUnsaved?.();
    return false;
  }
  async function finish(): Promise<boolean> {
    if (closing.current) return closing.current;
    if (autosave.conflicted() || isRefused()) return false;
    closing.current = close();
    return closing.current;
  }

  const finishNow = useEffectEvent(finish);
  useEffect(() => {
    // A page that is closed has no time left to load how to save.
    void preloadApi(transcriptsApi);
    return holdDocument(transcriptTurn(momentId), () => finishNow());
  }, [momentId]);
  return finish;
}
