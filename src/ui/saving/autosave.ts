import { createStore, type StoreApi } from 'zustand';
import { sessionGuard } from '#transport/session/generation.ts';
import { saveInBackground } from './saveInBackground.ts';
import { outcomeOf, type SaveOutcome } from './saveOutcome.ts';
import { createStoredBase, type EditedValue, type StoredValue } from './storedBase.ts';
import type { WordsOnDevice } from './storedDraft.ts';

export type AutosaveStatus = 'idle' | 'pending' | 'saving' | SaveOutcome;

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
  /** The value is saved after this time without a change. */
  delayMs?: number;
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
  /** Saves the last value after the editor has closed. Resolves to the text that couldn't be saved, if any. */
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
  showValue,
  readChanges,
  onConflict,
  readWords = readValue,
  onDevice,
  delayMs = usualDelayMs,
}: AutosaveOptions): Autosave {
  const status = createStore<AutosaveStatus>(() => 'idle');
  const base = createStoredBase();
  const inEditor: EditedValue = { read: () => valueFrom(readValue), show: showValue };
  /** The value to save. After the editor has closed, this is its last value. */
  let edited = inEditor;
  /** Whether the value may have changed since the last request. */
  let isDirty = false;
  let hasSaved = false;
  let sending: Promise<boolean> | undefined;
  /** The running check for changes by other users. A save cancels it. */
  let checking: { control: AbortController; done: Promise<void> } | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const isSignedIn = sessionGuard();

  const conflicted = () => finalOutcomes.has(status.getState());
  const unsaved = () => isDirty || sending !== undefined;

  function show(next: AutosaveStatus): void {
    status.setState(next, true);
    if (next === 'saved' || next === 'idle') onDevice?.remove();
  }

  function refuse(reason: SaveOutcome): false {
    if (reason === 'conflict') onConflict?.();
    base.doubt();
    isDirty = true;
    show(reason);
    return false;
  }

  async function send(value: string): Promise<boolean> {
    const outcome = await save(value).catch(outcomeOf);
    sending = undefined;
    if (typeof outcome === 'object') {
      isDirty = true;
      hasSaved ||= outcome.isOwn;
      return base.merge(outcome, edited) ? flush() : refuse('conflict');
    }
    hasSaved ||= outcome === 'saved' || outcome === 'refused';
    if (outcome !== 'saved') return refuse(outcome);
    base.saved(value);
    if (!isDirty) show('saved');
    return true;
  }

  async function flush(): Promise<boolean> {
    clearTimeout(timer);
    onDevice?.writeNow();
    if (conflicted()) return false;
    checking?.control.abort();
    const busy = sending ?? checking?.done;
    if (busy) {
      await busy;
      return flush();
    }
    if (!isDirty) return true;
    const value = edited.read();
    if (value === undefined) return false;
    isDirty = false;
    if (base.has(value)) {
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
    prime: base.prime,
    changed() {
      isDirty = true;
      edited = inEditor;
      onDevice?.note(readWords);
      if (conflicted()) return;
      if (!sending) show('pending');
      clearTimeout(timer);
      timer = setTimeout(() => void flush(), delayMs);
    },
    async pullChanges() {
      if (!readChanges || conflicted() || unsaved() || checking) return;
      const control = new AbortController();
      const done = readChanges(control.signal).then(
        (newer) => {
          checking = undefined;
          if (!newer) return;
          hasSaved ||= newer.isOwn;
          if (!base.merge(newer, edited)) refuse('conflict');
        },
        () => void (checking = undefined),
      );
      checking = { control, done };
      await done;
    },
    flush,
    saved: () => hasSaved,
    conflicted,
    unsaved,
    giveUp() {
      isDirty = false;
      // An editor that has already closed has no text.
      return valueFrom(readWords) ?? '';
    },
    forgetWords: () => onDevice?.remove(),
    async leave() {
      clearTimeout(timer);
      checking?.control.abort();
      // `unsaved` includes a value that is being sent, because the request may fail.
      if (!unsaved() || !isSignedIn()) return '';
      const words = valueFrom(readWords) ?? '';
      let last = valueFrom(readValue);
      if (last === undefined) return words;
      edited = { read: () => last, show: showValue && ((value) => (last = value)) };
      const isSaved = await saveInBackground(saveLast);
      return isSaved || !isSignedIn() ? '' : words;
    },
  };
}
