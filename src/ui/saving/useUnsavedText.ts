import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useUnloadWarning } from '#ui/page/useUnloadWarning.ts';
import { saveInBackground } from './saveInBackground.ts';
import type { SaveOutcome } from './saveOutcome.ts';
import { otherPlace, storedDraft, storeDraft, type WordsPlace } from './storedDraft.ts';
import { useUnsavedTextToast } from './useUnsavedTextToast.tsx';

interface UnsavedTextOptions {
  /** Needed if `text` is a function. */
  isChanged?: boolean;
  /** The editor to which the text belongs. If `null`, this device doesn't store the text. */
  place?: WordsPlace | null;
  /**
   * Returns what this device stores. Needed if `text` also contains choices or dates, because the next visit couldn't
   * find these in the saved text.
   */
  textOnDevice?: () => string;
  /** Whether the browser asks before the page is closed with unsaved changes. */
  asksToStay?: boolean;
  /**
   * Saves the changes of a user who has left the editor. Without this function, the text is only offered to the user.
   * After a save that was running at that time, this function is called only if the save has failed or the text has
   * changed. An editor with other changes, such as deleted lines, must therefore be disabled during a save.
   */
  saveAfterLeaving?: () => Promise<SaveOutcome>;
}

type TextState =
  | { kind: 'changed' }
  /** The text has been sent. `text` is what the editor contained at that time. */
  | { kind: 'submitted'; text: string; isSaved: Promise<boolean> }
  /** The last save has failed. */
  | { kind: 'failed' }
  /** The user doesn't need the text any more. */
  | { kind: 'discarded' };

/**
 * Keeps the text of an editor with a save button until it is saved. If the user goes to another page without saving or
 * cancelling, the text is saved, or offered to them in a toast. `text` is a function if reading the text takes a while.
 */
export function useUnsavedText(
  text: string | (() => string),
  {
    isChanged = text !== '',
    place = otherPlace,
    textOnDevice,
    asksToStay = true,
    saveAfterLeaving,
  }: UnsavedTextOptions = {},
) {
  const offerText = useUnsavedTextToast();
  const [onDevice] = useState(() => storedDraft(place));
  const [isSignedIn] = useState(sessionGuard);
  const state = useRef<TextState>({ kind: 'changed' });
  const readText = () => (typeof text === 'string' ? text : text());
  const readTextOnDevice = textOnDevice ?? readText;
  const latestText = useLatest(readText);

  useUnloadWarning(isChanged && asksToStay);
  useEffect(() => {
    // Changes from now on belong to a new text.
    state.current = { kind: 'changed' };
    if (!isChanged) onDevice.remove();
  }, [isChanged, onDevice]);
  useEffect(() => {
    if (isChanged && state.current.kind !== 'discarded') onDevice.note(readTextOnDevice);
  });

  function discard(): void {
    state.current = { kind: 'discarded' };
    onDevice.remove();
  }

  async function leave(): Promise<void> {
    const last = state.current;
    // After a sign-out, the text may neither be saved nor stored on this device.
    if (!isChanged || last.kind === 'discarded' || !isSignedIn()) return;
    // Read the text now, because the fields disappear with the page.
    const unsaved = readText();
    // Store the text separately, because the next text in the same editor would replace it.
    const stored = storeDraft(readTextOnDevice(), place);
    onDevice.remove();
    const isSubmitted = last.kind === 'submitted' && last.text === unsaved;
    if (isSubmitted && (await last.isSaved)) return stored.remove();
    if (!isSignedIn()) return;
    if (saveAfterLeaving && (await saveInBackground(saveAfterLeaving))) return stored.remove();
    if (isSignedIn()) offerText(unsaved, stored.remove);
  }
  const leaveNow = useEffectEvent(leave);
  useEffect(() => () => void leaveNow(), []);

  return {
    /** Runs a save, and resolves to whether it was successful. */
    submit: useCallback(
      async (save: () => Promise<boolean>): Promise<boolean> => {
        // Read the text first, because `save` may close the editor.
        const sentText = latestText.current();
        const saving = save();
        const submitted: TextState = {
          kind: 'submitted',
          text: sentText,
          isSaved: saving.catch(() => false),
        };
        state.current = submitted;
        const isSaved = await submitted.isSaved;
        // During the save, the user may have discarded the text or submitted a newer one.
        if (!isSaved && state.current === submitted) state.current = { kind: 'failed' };
        return saving;
      },
      [latestText],
    ),
    /**
     * Discards the text when the user cancels. If the last save has failed, offers the text to the user and returns
     * true.
     */
    cancel(): boolean {
      const hasFailed = isChanged && state.current.kind === 'failed';
      discard();
      if (hasFailed) offerText(readText(), storeDraft(readTextOnDevice(), place).remove);
      return hasFailed;
    },
    /** Discards the text, even if saving it has failed. */
    discard,
    /** Must be called after typing that doesn't render the editor, or that goes on after `discard`. */
    noteChange(): void {
      if (state.current.kind === 'discarded') state.current = { kind: 'changed' };
      if (isChanged) onDevice.note(readTextOnDevice);
    },
    /**
     * Saves or offers the text. This happens by itself when the editor is unmounted. An editor that closes without being
     * unmounted must call this function, unless the user has closed it.
     */
    leave,
  };
}
