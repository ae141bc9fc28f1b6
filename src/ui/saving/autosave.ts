import { backoffDelay } from '#base/backoffDelay.ts';
import { createStore, type StoreApi } from 'zustand';
import { retry } from '#base/retry.ts';
import { isForbiddenError, isNotFoundError } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { mergeLines } from './mergeLists.ts';
import type { WordsOnDevice } from './storedDraft.ts';

/** `refused` means that the value was saved except for a part that the service never accepts. */
export type SaveOutcome = 'saved' | 'refused' | 'conflict' | 'forbidden' | 'gone' | 'error';
export type AutosaveStatus = 'idle' | 'pending' | 'saving' | SaveOutcome;

/**
 * The value that the service has stored instead of the sent value. `isOwn` is set if this editor has sent the stored
 * value before, and false if another user has.
 */
export interface StoredValue {
  stored: string;
  isOwn: boolean;
}

/** Sends a value to the service. May reject. */
export type SaveValue = (value: string) => Promise<SaveOutcome>;
/**
 * Sends a value that other users may change, too. If the service has stored another value, resolves to that value. May
 * reject.
 */
export type SaveSharedValue = (value: string) => Promise<SaveOutcome | StoredValue>;

export interface AutosaveOptions {
  save: SaveSharedValue;
  /** Returns the current value. If this function throws, nothing is saved. */
  readValue: () => string;
  /** Shows a value that contains changes by other users. Needed only for values that other users can change. */
  showValue?: (value: string) => void;
  /** Returns the stored value if another user has changed it since the last save. */
  readChanges?: (signal: AbortSignal) => Promise<StoredValue | undefined>;
  /** Called when another user has changed the same part of the value. */
  onConflict?: () => void;
  /** Returns the text that the user has written, if the value contains more than this text. */
  readWords?: () => string;
  /** Stores the user's text on this device until the service has saved it. */
  onDevice?: WordsOnDevice;
  /** Milliseconds without a change after which the value is saved. */
  delay?: number;
}

export interface Autosave {
  status: StoreApi<AutosaveStatus>;
  /** Sets the value that the service has already stored. Only the first call has an effect. */
  prime: (value: string) => void;
  changed: () => void;
  /** Loads and shows changes by other users, unless there are unsaved changes here. */
  pullChanges: () => Promise<void>;
  /** Saves all changes at once. Resolves to whether everything is saved. */
  flush: () => Promise<boolean>;
  /** Whether this editor has saved anything. */
  saved: () => boolean;
  /** Whether nothing more can be saved here, for example because another user has changed or deleted the value. */
  conflicted: () => boolean;
  unsaved: () => boolean;
  /** Stops saving. Returns the unsaved text, so that it can be offered to the user. */
  giveUp: () => string;
  /** Deletes the unsaved text from this device, because the user doesn't need it any more. */
  forgetWords: () => void;
  /**
   * Saves the last value after the editor has closed. Failed requests are repeated for some minutes, because the user
   * can't retry any more. Resolves to the text that couldn't be saved, if any.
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

/** Saves a text while the user types. Each request is sent after a pause, and only one at a time. */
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
  /** The last value that was the same in the editor and on the service. */
  let base: string | undefined;
  /**
   * Set when the service may have stored another value than `base`, because a request got no response or a part was
   * refused.
   */
  let isUncertain = false;
  /** The last value of an editor that has closed. */
  let lastRead: string | undefined;
  let isDirty = false;
  let hasSaved = false;
  let isConflicted = false;
  let sending: Promise<boolean> | undefined;
  /** The running check for changes by other users. A save cancels it. */
  let checking: { control: AbortController; done: Promise<void> } | undefined;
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

  /** Merges the user's changes into the stored value. Returns false if there is a conflict. */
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
    // Use the value as the editor writes it, because a small difference from the stored value would count as a change.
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
    checking?.control.abort();
    const busy = sending ?? checking?.done;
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
    throw new Error('The text is not saved yet');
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
      if (!readChanges || isConflicted || unsaved() || checking) return;
      const control = new AbortController();
      const done = readChanges(control.signal).then(
        (newer) => {
          checking = undefined;
          if (newer && !rebase(newer)) refuse('conflict');
        },
        () => void (checking = undefined),
      );
      checking = { control, done };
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
        // The editor has no text to keep.
        return '';
      }
    },
    forgetWords: () => onDevice?.remove(),
    async leave() {
      clearTimeout(timer);
      checking?.control.abort();
      // `unsaved` includes a value that is being sent, because the request may fail.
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
