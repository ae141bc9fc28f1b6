import { backoffDelay } from '#base/backoffDelay.ts';
import { createStore, type StoreApi } from 'zustand';
import { retry } from '#base/retry.ts';
import { isForbiddenError, isNotFoundError } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { mergeLines } from './mergeLists.ts';
import type { WordsOnDevice } from './storedDraft.ts';

/** What is `refused` was saved but for a part that cannot be stored, however often it is sent. */
export type SaveOutcome = 'saved' | 'refused' | 'conflict' | 'forbidden' | 'gone' | 'error';
export type AutosaveStatus = 'idle' | 'pending' | 'saving' | SaveOutcome;

/** What is stored in place of a value that was to be saved: what was sent before, or what others have written. */
export interface StoredValue {
  stored: string;
  isOwn: boolean;
}

/** Sends a value. It may fail. */
export type SaveValue = (value: string) => Promise<SaveOutcome>;
/** The same for one that others may write, too. */
export type SaveSharedValue = (value: string) => Promise<SaveOutcome | StoredValue>;

export interface AutosaveOptions {
  save: SaveSharedValue;
  /** Returns what is to be saved now. It may fail, and then nothing is sent. */
  readValue: () => string;
  /** Shows the value when the words of others have come into it. Without it, nobody else can write in the same text. */
  showValue?: (value: string) => void;
  /** Reads what others have made of the value since it was saved. */
  readChanges?: (signal: AbortSignal) => Promise<StoredValue | undefined>;
  /** Others have changed the same words. */
  onConflict?: () => void;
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
  /** Brings in what others have written, while nothing waits to be saved. */
  pullChanges: () => Promise<void>;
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
  showValue,
  readChanges,
  onConflict,
  readWords = readValue,
  onDevice,
  delay = usualDelay,
}: AutosaveOptions): Autosave {
  const status = createStore<AutosaveStatus>(() => 'idle');
  /** The newest value that everybody has had. */
  let base: string | undefined;
  /** Something else may be stored: nobody has answered, or a part of it was refused. */
  let isUncertain = false;
  /** What is left of an editor that has gone. */
  let lastRead: string | undefined;
  let isDirty = false;
  let hasSaved = false;
  let isConflicted = false;
  let sending: Promise<boolean> | undefined;
  /** Nobody waits for it: whatever begins meanwhile breaks it off. */
  let looking: { control: AbortController; done: Promise<void> } | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const isSignedIn = sessionGuard();

  function show(next: AutosaveStatus): void {
    status.setState(next, true);
    if (next === 'saved' || next === 'idle') onDevice?.remove();
  }

  function refuse(reason: SaveOutcome): false {
    if (reason === 'conflict') onConflict?.();
    isConflicted = ['conflict', 'forbidden', 'gone'].includes(reason);
    isUncertain = true;
    isDirty = true;
    show(reason);
    return false;
  }

  function read(): string | undefined {
    try {
      return lastRead ?? readValue();
    } catch {
      return undefined;
    }
  }

  /** Goes on from what is stored. Tells whether that and what the user has written can stand side by side. */
  function rebase({ stored, isOwn }: StoredValue): boolean {
    const before = base ?? '';
    base = stored;
    isUncertain = false;
    hasSaved ||= isOwn;
    if (isOwn || stored.trim() === before.trim()) return true;
    const written = read();
    if (written === undefined || !showValue) return false;
    const merged = mergeLines(before, written, stored);
    if (merged === undefined) return false;
    if (lastRead !== undefined) lastRead = merged;
    else showValue(merged);
    // Written by the editor, the same text can look a little different.
    if (written === before) base = read();
    return true;
  }

  async function send(value: string): Promise<boolean> {
    const outcome = await save(value).catch(outcomeOf);
    sending = undefined;
    if (typeof outcome === 'object') {
      isDirty = true;
      return rebase(outcome) ? flush() : refuse('conflict');
    }
    hasSaved ||= outcome === 'saved' || outcome === 'refused';
    if (outcome !== 'saved') return refuse(outcome);
    base = value;
    isUncertain = false;
    if (!isDirty) show('saved');
    return true;
  }

  async function flush(): Promise<boolean> {
    clearTimeout(timer);
    onDevice?.keepNow();
    if (isConflicted) return false;
    looking?.control.abort();
    const busy = sending ?? looking?.done;
    if (busy) {
      await busy;
      return flush();
    }
    if (!isDirty) return true;
    const value = read();
    if (value === undefined) return false;
    isDirty = false;
    if (value === base && !isUncertain) {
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
    prime: (value) => void (base ??= value),
    changed() {
      isDirty = true;
      lastRead = undefined;
      onDevice?.note(readWords);
      if (isConflicted) return;
      if (!sending) show('pending');
      clearTimeout(timer);
      timer = setTimeout(() => void flush(), delay);
    },
    async pullChanges() {
      if (!readChanges || isConflicted || unsaved() || looking) return;
      const control = new AbortController();
      const done = readChanges(control.signal).then(
        (newer) => {
          looking = undefined;
          if (newer && !rebase(newer)) refuse('conflict');
        },
        () => void (looking = undefined),
      );
      looking = { control, done };
      await done;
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
      looking?.control.abort();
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
