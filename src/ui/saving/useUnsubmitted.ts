import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { useUnloadWarning } from '#ui/page/useUnloadWarning.ts';
import { createAutosave, type SaveValue } from './autosave.ts';
import { useUnsavedTextToast } from './useUnsavedTextToast.tsx';
import { type WordsPlace, storedDraft } from './storedDraft.ts';

interface Unsubmitted {
  /** Without one, the device keeps nothing. */
  place?: WordsPlace;
  isChanged: boolean;
  /** Whoever closes the page is asked first. */
  asksToStay?: boolean;
  save: SaveValue;
  readValue: () => string;
  /** Returns the words in that value, where it is more than words. */
  readWords?: () => string;
}

/**
 * For an editor with a button that saves. Who goes to another page without pressing it has not cancelled: the words are
 * saved then, or offered to their writer.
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
  /** The words are saved, or their writer does not want them. */
  const isSettled = useRef(false);
  const hasLeft = useRef(false);
  /** What was sent last, and whether it is saved then. */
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
    // What is changed from now on is another text.
    isSettled.current = false;
    submission.current = undefined;
    if (!isChanged) onDevice.remove();
  }, [isChanged, onDevice]);
  useEffect(() => {
    if (isChanged && !isSettled.current) onDevice.note(readWords);
  });

  const leave = useEffectEvent(async () => {
    hasLeft.current = true;
    // Whoever has signed out wants to leave nothing here.
    if (!isChanged || isSettled.current || !isSignedIn()) return;
    // What they are read from goes with the page.
    const words = readWords();
    let value: string;
    try {
      value = readValue();
    } catch {
      // They cannot be saved as they are.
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

  /** Gives their writer words that are not saved. What is written here next has a place of its own. */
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
     * For "Cancel". Whoever has tried to save the words wanted them, and is offered what could not be saved. Tells
     * whether that was so.
     */
    giveUp(): boolean {
      isSettled.current = true;
      onDevice.remove();
      const hasFailed = isChanged && submission.current?.hasFailed === true;
      if (hasFailed) offer(readWords());
      return hasFailed;
    },
    isSettled: () => isSettled.current,
    /** Who leaves while the button saves is offered the words only if that fails. */
    follow,
    settle: (settled: boolean) => void (isSettled.current = settled),
    /** Nobody is there to try again. */
    hasLeft: () => hasLeft.current,
  };
}
