import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useUnloadWarning } from '#ui/page/useUnloadWarning.ts';
import { type SaveValue, valueFrom } from './autosave.ts';
import { saveInBackground } from './saveInBackground.ts';
import { useUnsavedTextToast } from './useUnsavedTextToast.tsx';
import { type WordsPlace, storedDraft, storeWords } from './storedDraft.ts';

interface Unsubmitted {
  /** The form or editor to which the text belongs. Without a place, the text isn't stored on this device. */
  place?: WordsPlace;
  isChanged: boolean;
  /** Whether the browser asks before the page is closed with unsaved changes. */
  asksToStay?: boolean;
  /** Saves the text of a user who has left the editor. Without `save`, the text is only offered to the user. */
  save?: SaveValue;
  readValue: () => string;
  /** Returns the text that the user has written, if the value contains more than this text. */
  readWords?: () => string;
  /**
   * Returns what the user can copy if saving fails. It may contain more than `readWords`, such as dates. This device
   * doesn't store them, because after a reload they couldn't be found in the saved value.
   */
  readOffer?: () => string;
}

/**
 * For an editor with a save button. If the user goes to another page without saving or cancelling, the text is saved,
 * or offered to them if that fails.
 */
export function useUnsubmitted({
  place,
  isChanged,
  asksToStay = true,
  save,
  readValue,
  readWords = readValue,
  readOffer = readWords,
}: Unsubmitted) {
  const showUnsaved = useUnsavedTextToast();
  const [onDevice] = useState(() => storedDraft(place));
  const [isSignedIn] = useState(() => sessionGuard());
  const latest = useLatest(readValue);
  /** Set when the text has been saved, or the user doesn't want it. */
  const isSettled = useRef(false);
  /** The last value that the user has submitted, and whether it was saved. */
  const submission = useRef<{ value?: string; saved: Promise<boolean>; hasFailed: boolean }>(
    undefined,
  );
  useUnloadWarning(isChanged && asksToStay);
  useEffect(() => {
    // Changes from now on belong to a new text.
    isSettled.current = false;
    submission.current = undefined;
    if (!isChanged) onDevice.remove();
  }, [isChanged, onDevice]);
  useEffect(() => {
    if (isChanged && !isSettled.current) onDevice.note(readWords);
  });

  /** Offers an unsaved text to the user. It is stored separately, so that the next text here doesn't replace it. */
  function offer(words: string, wordsOnDevice = words): void {
    if (words) showUnsaved(words, storeWords(wordsOnDevice, place).remove);
  }

  function forget(): void {
    isSettled.current = true;
    onDevice.remove();
  }

  async function leave(): Promise<void> {
    // After a sign-out, the text may neither be saved nor stored on this device.
    if (!isChanged || isSettled.current || !isSignedIn()) return;
    // Read the text now, because the fields disappear with the page.
    const words = readOffer();
    const value = valueFrom(readValue);
    const stored = storeWords(readWords(), place);
    onDevice.remove();
    const sent = submission.current;
    const isBeingSaved = sent !== undefined && sent.value === value;
    if (isBeingSaved && (await sent.saved.catch(() => false))) return stored.remove();
    if (!isSignedIn()) return;
    const isSaved =
      save !== undefined && value !== undefined && (await saveInBackground(() => save(value)));
    if (isSaved) stored.remove();
    else if (isSignedIn()) showUnsaved(words, stored.remove);
  }
  const leaveNow = useEffectEvent(leave);
  useEffect(() => () => void leaveNow(), []);

  return {
    /**
     * Must be called with each save. If the user leaves during the save, the text is offered to them only if the save
     * fails.
     */
    follow: useCallback(
      (saved: Promise<boolean>) => {
        const sent = { value: valueFrom(latest.current), saved, hasFailed: false };
        submission.current = sent;
        saved.then(
          (isSaved) => (sent.hasFailed = !isSaved),
          () => (sent.hasFailed = true),
        );
        return saved;
      },
      [latest],
    ),
    /** Discards the text, because it has been saved or the user doesn't want it. */
    forget,
    /**
     * Treats the text as unsaved again, because the editor stays open after `forget`. Also needed after typing that
     * doesn't render the editor.
     */
    keep(): void {
      isSettled.current = false;
      if (isChanged) onDevice.note(readWords);
    },
    /**
     * Discards the text after "Cancel". If an earlier save has failed, offers the text to the user and returns true.
     */
    giveUp(): boolean {
      forget();
      const hasFailed = isChanged && submission.current?.hasFailed === true;
      if (hasFailed) offer(readOffer(), readWords());
      return hasFailed;
    },
    /**
     * Saves or offers the text. This happens by itself when the editor is unmounted. An editor that closes without
     * being unmounted must call this function, unless the user has closed it.
     */
    leave,
    offer,
    isSettled: () => isSettled.current,
  };
}
