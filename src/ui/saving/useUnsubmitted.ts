import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { useUnloadWarning } from '#ui/page/useUnloadWarning.ts';
import { createAutosave, type SaveValue } from './autosave.ts';
import { useUnsavedTextToast } from './useUnsavedTextToast.tsx';
import { type WordsPlace, storedDraft } from './storedDraft.ts';

interface Unsubmitted {
  /** The form or editor to which the text belongs. Without a place, the text isn't stored on this device. */
  place?: WordsPlace;
  isChanged: boolean;
  /** Whether the browser asks before the page is closed with unsaved changes. */
  asksToStay?: boolean;
  save: SaveValue;
  readValue: () => string;
  /** Returns the text that the user has written, if the value contains more than this text. */
  readWords?: () => string;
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
}: Unsubmitted) {
  const keepWords = useUnsavedTextToast();
  const [onDevice] = useState(() => storedDraft(place));
  const [isSignedIn] = useState(() => sessionGuard());
  /** Set when the text has been saved, or the user doesn't want it. */
  const isSettled = useRef(false);
  const hasLeft = useRef(false);
  /** The last value that the user has submitted, and whether it was saved. */
  const submission = useRef<{ value: string; saved: Promise<boolean>; hasFailed: boolean }>(
    undefined,
  );
  const latest = useRef(readValue);
  useEffect(() => {
    latest.current = readValue;
  });
  const follow = useCallback((saved: Promise<boolean>) => {
    const sent = { value: latest.current(), saved, hasFailed: false };
    submission.current = sent;
    saved.then(
      (isSaved) => (sent.hasFailed = !isSaved),
      () => (sent.hasFailed = true),
    );
    return saved;
  }, []);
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

  const leave = useEffectEvent(async () => {
    hasLeft.current = true;
    // After a sign-out, the text may neither be saved nor stored on this device.
    if (!isChanged || isSettled.current || !isSignedIn()) return;
    // Read the text now, because the fields disappear with the page.
    const words = readWords();
    let value: string;
    try {
      value = readValue();
    } catch {
      // The text is invalid and can't be saved, so offer it to the user.
      keepWords(words, onDevice.remove);
      return;
    }
    const sent = submission.current;
    if (sent && sent.value === value) {
      if (await sent.saved.catch(() => false)) return onDevice.remove();
      if (!isSignedIn()) return;
    }
    const autosave = createAutosave({
      save,
      readValue: () => value,
      readWords: () => words,
      onDevice,
    });
    autosave.changed();
    keepWords(await autosave.leave(), autosave.forgetWords);
  });
  useEffect(() => {
    hasLeft.current = false;
    return () => void leave();
  }, []);

  /**
   * Offers an unsaved text to the user. The text is stored separately on this device, so that the next text in this
   * editor doesn't replace it.
   */
  function offer(words: string): void {
    if (!words) return;
    const kept = storedDraft(place);
    kept.note(() => words);
    kept.keepNow();
    keepWords(words, kept.remove);
  }

  return {
    onDevice,
    offer,
    /**
     * Discards the text after "Cancel". If an earlier save has failed, offers the text to the user and returns true.
     */
    giveUp(): boolean {
      isSettled.current = true;
      onDevice.remove();
      const hasFailed = isChanged && submission.current?.hasFailed === true;
      if (hasFailed) offer(readWords());
      return hasFailed;
    },
    isSettled: () => isSettled.current,
    /**
     * Must be called with each save. If the user leaves during the save, the text is offered to them only if the save
     * fails.
     */
    follow,
    settle: (settled: boolean) => void (isSettled.current = settled),
    /** Whether the editor has been unmounted. The user can't retry a failed save then. */
    hasLeft: () => hasLeft.current,
  };
}
