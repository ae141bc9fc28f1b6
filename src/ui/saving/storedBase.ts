import { mergeLines } from './mergeLists.ts';

/**
 * The value that the service has stored instead of the sent value. `isOwn` is set if this editor has sent the stored
 * value before, and false if another user has.
 */
export interface StoredValue<Value = string> {
  stored: Value;
  isOwn: boolean;
}

/** The value in an editor. */
export interface EditedValue {
  /** Returns undefined if the editor has no valid value. */
  read: () => string | undefined;
  /** Shows a value that contains changes by other users. Needed only for values that other users can change. */
  show?: (value: string) => void;
}

/** Remembers which value the service has stored, and merges the changes of other users into the editor's value. */
export function createStoredBase() {
  /** The last value that was the same in the editor and on the service. */
  let base: string | undefined;
  /** Set when the service may have stored another value than `base`. */
  let isUncertain = false;

  function saved(value: string): void {
    base = value;
    isUncertain = false;
  }
  return {
    /** Sets the value that the service had stored when editing began. Only the first call has an effect. */
    prime: (value: string) => void (base ??= value),
    has: (value: string): boolean => value === base && !isUncertain,
    saved,
    /** Must be called when a request got no response or a part was refused. */
    doubt: () => void (isUncertain = true),
    /** Merges the user's changes into the stored value. Returns false if there is a conflict. */
    merge({ stored, isOwn }: StoredValue, { read, show }: EditedValue): boolean {
      const before = base ?? '';
      saved(stored);
      if (isOwn || stored.trim() === before.trim()) return true;
      const written = read();
      if (written === undefined || !show) return false;
      const merged = mergeLines(before, written, stored);
      if (merged === undefined) return false;
      show(merged);
      // Use the value as the editor writes it, because a small difference from the stored value would count as a change.
      if (written === before) base = read();
      return true;
    },
  };
}
