/**
 * A string in local or session storage. If the storage can't be used, reading returns undefined and writing does
 * nothing.
 */
export interface StoredText {
  read(): string | undefined;
  write(text: string): void;
  remove(): void;
}

/** A stored string that all windows of the client share. */
interface SharedText extends StoredText {
  /**
   * Calls the listener whenever another window has changed the string. Returns a function that removes the listener.
   */
  follow(listener: () => void): () => void;
}

export function storedText(
  key: string,
  storage: () => Storage = () => window.localStorage,
): SharedText {
  const attempt = <Result>(action: (storageArea: Storage) => Result): Result | undefined => {
    try {
      return action(storage());
    } catch {
      return undefined;
    }
  };
  return {
    read: () => attempt((storageArea) => storageArea.getItem(key)) ?? undefined,
    write: (text) => attempt((storageArea) => storageArea.setItem(key, text)),
    remove: () => attempt((storageArea) => storageArea.removeItem(key)),
    follow(listener) {
      const hear = ({ key: changed }: StorageEvent) => {
        // The key is null when the whole storage was cleared.
        if (changed === key || changed === null) listener();
      };
      globalThis.window?.addEventListener('storage', hear);
      return () => window.removeEventListener('storage', hear);
    },
  };
}

/**
 * Stores a value as JSON in a string. `parse` receives undefined for a missing or damaged value, and returns the
 * default.
 */
export function recordIn<Value>(text: StoredText, parse: (stored: unknown) => Value) {
  return {
    read(): Value {
      const stored = text.read();
      // Don't call `JSON.parse` for a missing value. It would throw an error, which is slow.
      if (!stored) return parse(undefined);
      try {
        return parse(JSON.parse(stored));
      } catch {
        return parse(undefined);
      }
    },
    write: (value: Value) => text.write(JSON.stringify(value)),
    remove: text.remove,
  };
}

export function storedRecord<Value>(
  key: string,
  parse: (stored: unknown) => Value,
  storage?: () => Storage,
) {
  const text = storedText(key, storage);
  return { ...recordIn(text, parse), follow: text.follow };
}

/** A stored list of strings. Other values in the stored list are ignored. */
export const storedTexts = (key: string, storage?: () => Storage) =>
  storedRecord(
    key,
    (stored): string[] =>
      Array.isArray(stored) ? stored.filter((text) => typeof text === 'string') : [],
    storage,
  );

export function storedKeys(
  prefix: string,
  storage: () => Storage = () => window.localStorage,
): string[] {
  try {
    return Object.keys(storage()).filter((key) => key.startsWith(prefix));
  } catch {
    return [];
  }
}

/** Deletes stored keys that consist of the prefix and a number, except the `most` keys with the highest numbers. */
export function keepNewestKeys(prefix: string, most: number): void {
  const numberOf = (key: string) => Number.parseInt(key.slice(prefix.length), 10);
  const keys = storedKeys(prefix).toSorted((one, other) => numberOf(other) - numberOf(one));
  for (const key of keys.slice(most)) storedText(key).remove();
}
