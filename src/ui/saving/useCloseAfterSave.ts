import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { flushSync } from 'react-dom';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';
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
  /** The element around the editor. */
  root: RefObject<HTMLElement | null>;
  autosave: AutosaveController;
  /** Whether the editor is open. */
  active?: boolean;
  /** Whether the text can't be saved as it is. The editor then stays open. */
  isRefused?: () => boolean;
  onClose: (result: EditingResult) => void;
  /**
   * Called when the text was changed elsewhere, to open the editor again with the newest text. Without this callback, the
   * editor closes.
   */
  onReplaced?: () => void;
  /** Focuses the text that isn't saved. Called when other code couldn't close the editor. */
  focusText: () => void;
  /** Called when the text couldn't be saved. The editor stays open. */
  onUnsaved?: () => void;
}

/** Closes an editor with autosave as soon as all changes are saved, unless the user has come back by then. */
export function useCloseAfterSave({
  documentId,
  root,
  autosave,
  active = true,
  isRefused,
  onClose,
  onReplaced,
  focusText,
  onUnsaved,
}: CloseAfterSaveOptions) {
  const keepWords = useUnsavedTextToast();
  /** Whether the editor closes after the next successful save. */
  const isLeaving = useRef(false);

  /** Repeat the save if the user has typed during the last one. */
  const saveAll = async (): Promise<boolean> =>
    (await autosave.flush()) && (!autosave.unsaved() || saveAll());

  function close(reload: boolean): void {
    isLeaving.current = false;
    // Render at once. Otherwise, the browser could lose a click that begins before the next render and ends after it.
    flushSync(() => onClose({ reload, saved: autosave.saved() }));
  }

  /** Closes the editor, so that the page shows the changes by other users. Unsaved text is offered to the user. */
  function loadLatest(): void {
    keepWords(autosave.giveUp(), autosave.deleteDraft);
    close(true);
  }

  /** Saves all changes, and then closes the editor. Resolves to whether everything is saved. */
  async function finish(): Promise<boolean> {
    if (!active) return true;
    isLeaving.current = true;
    // If the text has been deleted, the user has no choice to make, so the editor closes.
    if (autosave.status === 'gone') loadLatest();
    if (autosave.conflicted() || isRefused?.()) return false;
    if (!(await saveAll())) {
      onUnsaved?.();
      return false;
    }
    if (isLeaving.current) close(false);
    return true;
  }

  const finishNow = useEffectEvent(async () => {
    const focused = document.activeElement;
    const isFinished = await finish();
    // Saving may have taken long. Don't move the focus if the user is already writing in another field.
    const isElsewhere = document.activeElement !== focused && isTextInput(document.activeElement);
    if (!isFinished && !isElsewhere) focusText();
    return isFinished;
  });
  useEffect(
    () => (active ? holdDocument(documentId, () => finishNow()) : undefined),
    [active, documentId],
  );

  /** Closes the editor if a later attempt to save was successful, and the user is elsewhere. */
  const finishIfLeft = useEffectEvent(() => {
    if (isLeaving.current && !root.current?.contains(document.activeElement)) void finish();
  });
  useEffect(() => {
    if (autosave.status === 'saved') finishIfLeft();
  }, [autosave.status]);

  const { isReplaced } = autosave;
  const canReopen = onReplaced !== undefined;
  const showLatest = useEffectEvent(() => (onReplaced ? flushSync(onReplaced) : close(true)));
  useEffect(() => {
    if (!active) return undefined;
    const closed = new AbortController();
    // The user may have continued the text on another device. Without this check, they would now change its old version.
    async function check(): Promise<void> {
      const isOld = await isReplaced().catch(() => false);
      if (isOld && !closed.signal.aborted) showLatest();
    }
    if (canReopen) void check();
    onFocusOrReconnect(check, closed.signal);
    return () => closed.abort();
  }, [active, isReplaced, canReopen]);

  return {
    finish,
    /** Keeps the editor open after the running save. */
    stay: () => void (isLeaving.current = false),
    /** Saves again after an error, and returns to the text, because the button disappears with the error. */
    retry(): void {
      focusText();
      void autosave.flush();
    },
    loadLatest,
  };
}
