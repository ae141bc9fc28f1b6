import { createStore, type StoreApi } from 'zustand';
import { sessionGuard } from '#transport/session/generation.ts';
import { missingWords } from './missingWords.ts';
import { saveInBackground } from './saveInBackground.ts';
import { outcomeOf, type SaveOutcome } from './saveOutcome.ts';
import type { WordsOnDevice } from './storedDraft.ts';

export type AutosaveStatus = 'idle' | 'pending' | 'saving' | SaveOutcome;

/** Sends a value to the service. May reject. */
export type SaveValue = (value: string) => Promise<SaveOutcome>;

export interface AutosaveOptions {
  save: SaveValue;
  /** Returns the current value. If this function throws, nothing is saved. */
  readValue: () => string;
  /** Asks the service whether another person, or the user on another device, has changed the saved value. */
  isReplaced?: () => Promise<boolean>;
  /** Returns the text that the user has written, if the value contains more than this text. */
  readWords?: () => string;
  /** Stores the user's text on this device until the service has saved it. */
  onDevice?: WordsOnDevice;
  /** The value is saved after this time without a change. */
  delayMs?: number;
}

export interface Autosave {
  status: StoreApi<AutosaveStatus>;
  /** Sets the value that the service has already stored. Only the first call has an effect. */
  prime: (value: string) => void;
  changed: () => void;
  /** Saves all changes at once. Resolves to whether everything is saved. */
  flush: () => Promise<boolean>;
  /** Whether this editor has saved anything. */
  saved: () => boolean;
  /** Whether nothing more can be saved here, for example because another user has changed or deleted the value. */
  conflicted: () => boolean;
  unsaved: () => boolean;
  /** Whether the service has a newer value, and everything written here is saved. May reject. */
  isReplaced: () => Promise<boolean>;
  /** Stops saving. Returns the unsaved lines, so that they can be offered to the user. */
  giveUp: () => string;
  /** Deletes the unsaved text from this device, because the user doesn't need it any more. */
  deleteDraft: () => void;
  /** Saves the last value after the editor has closed. Resolves to the lines that couldn't be saved, if any. */
  leave: () => Promise<string>;
}

const usualDelayMs = 1200;

/** After these outcomes, nothing more can be saved here. */
const finalOutcomes = new Set<AutosaveStatus>(['conflict', 'forbidden', 'gone']);

/** Returns undefined if the value is invalid and can't be saved. */
export function valueFrom(readValue: () => string): string | undefined {
  try {
    return readValue();
  } catch {
    return undefined;
  }
}

/** Saves a text while the user types. Each request is sent after a pause, and only one at a time. */
export function createAutosave({
  save,
  readValue,
  isReplaced = async () => false,
  readWords = readValue,
  onDevice,
  delayMs = usualDelayMs,
}: AutosaveOptions): Autosave {
  const status = createStore<AutosaveStatus>(() => 'idle');
  /** The last value that the service has accepted. */
  let savedValue: string | undefined;
  /** Whether the service may have stored another value than `savedValue`, because a request has failed. */
  let isUncertain = false;
  /** Returns the value to save. After the editor has closed, this is its last value. */
  let read = readValue;
  /** Whether the value may have changed since the last request. */
  let isDirty = false;
  let hasSaved = false;
  let sending: Promise<boolean> | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const isSignedIn = sessionGuard();

  const conflicted = () => finalOutcomes.has(status.getState());
  const unsaved = () => isDirty || sending !== undefined;

  function unsavedLines(words: string): string {
    const lines = missingWords(savedValue, words);
    if (!lines) onDevice?.remove();
    return lines;
  }

  function show(next: AutosaveStatus): void {
    status.setState(next, true);
    if (next === 'saved' || next === 'idle') onDevice?.remove();
  }

  async function send(value: string): Promise<boolean> {
    const outcome = await save(value).catch(outcomeOf);
    sending = undefined;
    hasSaved ||= outcome === 'saved' || outcome === 'refused';
    isUncertain = outcome !== 'saved';
    if (isUncertain) {
      isDirty = true;
      show(outcome);
      return false;
    }
    savedValue = value;
    if (!isDirty) show('saved');
    return true;
  }

  async function flush(): Promise<boolean> {
    clearTimeout(timer);
    onDevice?.writeNow();
    if (conflicted()) return false;
    if (sending) {
      await sending;
      return flush();
    }
    if (!isDirty) return true;
    const value = valueFrom(read);
    if (value === undefined) return false;
    isDirty = false;
    if (value === savedValue && !isUncertain) {
      show(hasSaved ? 'saved' : 'idle');
      return true;
    }
    show('saving');
    sending = send(value);
    return sending;
  }

  /** Saves the last value. If that fails, the status tells why. */
  const saveLast = async () => ((await flush()) ? 'saved' : (status.getState() as SaveOutcome));

  return {
    status,
    prime: (value) => void (savedValue ??= value),
    changed() {
      isDirty = true;
      read = readValue;
      onDevice?.note(readWords);
      if (conflicted()) return;
      if (!sending) show('pending');
      clearTimeout(timer);
      timer = setTimeout(() => void flush(), delayMs);
    },
    flush,
    saved: () => hasSaved,
    conflicted,
    unsaved,
    async isReplaced() {
      const isFree = () => !unsaved() && !conflicted();
      return isFree() && (await isReplaced()) && isFree();
    },
    giveUp() {
      isDirty = false;
      // An editor that has already closed has no text.
      return unsavedLines(valueFrom(readWords) ?? '');
    },
    deleteDraft: () => onDevice?.remove(),
    async leave() {
      clearTimeout(timer);
      // `unsaved` includes a value that is being sent, because the request may fail.
      if (!unsaved() || !isSignedIn()) return '';
      const words = valueFrom(readWords) ?? '';
      const last = valueFrom(readValue);
      if (last === undefined) return words;
      read = () => last;
      const isSaved = await saveInBackground(saveLast);
      return isSaved || !isSignedIn() ? '' : unsavedLines(words);
    },
  };
}
