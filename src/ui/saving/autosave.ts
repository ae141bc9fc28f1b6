import { backoffDelay } from '#base/backoffDelay.ts';
import { createStore, type StoreApi } from 'zustand';
import { retry } from '#base/retry.ts';
import { isForbiddenError, isNotFoundError } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import type { WordsOnDevice } from './storedDraft.ts';

/** What is `refused` was saved but for a part that cannot be stored, however often it is sent. */
export type SaveOutcome = 'saved' | 'refused' | 'conflict' | 'forbidden' | 'gone' | 'error';
export type AutosaveStatus = 'idle' | 'pending' | 'saving' | SaveOutcome;
/** Sends a value. It may fail. */
export type SaveValue = (value: string) => Promise<SaveOutcome>;

export interface AutosaveOptions {
  save: SaveValue;
  /** Returns what is to be saved now. It may fail, and then nothing is sent. */
  readValue: () => string;
  /** Returns the words in that value, where it is more than words. */
  readWords?: () => string;
  /** Keeps them until they are saved. */
  onDevice?: WordsOnDevice;
  /** How long the user must pause, in milliseconds. */
  delay?: number;
}

export interface Autosave {
  status: StoreApi<AutosaveStatus>;
  /** Tells what is saved already. Only the first call counts. */
  prime: (value: string) => void;
  changed: () => void;
  /** Saves at once what has changed, and tells whether all is saved. */
  flush: () => Promise<boolean>;
  /** Whether anything was saved here. */
  saved: () => boolean;
  /** Nothing more can be saved here: somebody else has changed or deleted the same thing, or the user may not change it. */
  conflicted: () => boolean;
  unsaved: () => boolean;
  /** Returns the words that cannot be saved, for the user to keep. */
  giveUp: () => string;
  /** The user has those words, or does not want them. */
  forgetWords: () => void;
  /**
   * Saves the last value, although what it is read from may go away now. Nobody is there to try again, so this does
   * for some minutes, and for as long as there is no network. Returns the words that could not be saved, if any.
   */
  leave: () => Promise<string>;
}

const usualDelay = 1200;
const lastAttempts = 8;
const longestPause = 60_000;

export function outcomeOf(failure: unknown): SaveOutcome {
  if (isForbiddenError(failure)) return 'forbidden';
  return isNotFoundError(failure) ? 'gone' : 'error';
}

const isOffline = (): boolean => globalThis.navigator?.onLine === false;

/** Saves a text while it is written: one request at a time, each after a pause. */
export function createAutosave({
  save,
  readValue,
  readWords = readValue,
  onDevice,
  delay = usualDelay,
}: AutosaveOptions): Autosave {
  const status = createStore<AutosaveStatus>(() => 'idle');
  function show(next: AutosaveStatus): void {
    status.setState(next, true);
    if (next === 'saved' || next === 'idle') onDevice?.remove();
  }
  let lastSaved: string | undefined;
  let lastRead: string | undefined;
  let isDirty = false;
  let hasSaved = false;
  let isConflicted = false;
  let sending: Promise<boolean> | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const isSignedIn = sessionGuard();

  async function send(value: string): Promise<boolean> {
    const outcome = await save(value).catch(outcomeOf);
    sending = undefined;
    if (outcome === 'saved') {
      lastSaved = value;
      hasSaved = true;
      if (!isDirty) show('saved');
      return true;
    }
    if (outcome === 'refused') {
      lastSaved = undefined;
      hasSaved = true;
    }
    isConflicted = ['conflict', 'forbidden', 'gone'].includes(outcome);
    isDirty = true;
    show(outcome);
    return false;
  }

  async function flush(): Promise<boolean> {
    clearTimeout(timer);
    onDevice?.keepNow();
    if (isConflicted) return false;
    if (sending) {
      await sending;
      return flush();
    }
    if (!isDirty) return true;
    let value: string;
    try {
      value = lastRead ?? readValue();
    } catch {
      return false;
    }
    isDirty = false;
    if (value === lastSaved) {
      show(hasSaved ? 'saved' : 'idle');
      return true;
    }
    show('saving');
    sending = send(value);
    return sending;
  }

  const unsaved = () => isDirty || sending !== undefined;

  async function saveOrFail(): Promise<void> {
    if ((await flush()) || isConflicted || status.getState() === 'refused') return;
    throw new Error('not saved yet');
  }

  return {
    status,
    prime: (value) => void (lastSaved ??= value),
    changed() {
      isDirty = true;
      lastRead = undefined;
      onDevice?.note(readWords);
      if (isConflicted) return;
      if (!sending) show('pending');
      clearTimeout(timer);
      timer = setTimeout(() => void flush(), delay);
    },
    flush,
    saved: () => hasSaved,
    conflicted: () => isConflicted,
    unsaved,
    giveUp() {
      isDirty = false;
      try {
        return readWords();
      } catch {
        // There are none.
        return '';
      }
    },
    forgetWords: () => onDevice?.remove(),
    async leave() {
      clearTimeout(timer);
      // What is being sent may fail, and is then sent once more.
      if (!unsaved() || !isSignedIn()) return '';
      let words = '';
      try {
        words = readWords();
        lastRead = readValue();
      } catch {
        return words;
      }
      const delayAfter = (_failure: unknown, attempt: number) =>
        isSignedIn() && (attempt < lastAttempts || isOffline())
          ? backoffDelay(attempt, 1000, longestPause)
          : undefined;
      await retry(saveOrFail, delayAfter).catch(() => {});
      return unsaved() && isSignedIn() ? words : '';
    },
  };
}
