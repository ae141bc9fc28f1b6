/** One text kept on the device. Storage that cannot be used counts as empty, and a failed write is ignored. */
export interface StoredText {
  read(): string | undefined;
  write(text: string): void;
  remove(): void;
}

/** All windows of the client share it. */
interface SharedText extends StoredText {
  /** Calls back whenever another window has changed it. Returns what ends that. */
  follow(listener: () => void): () => void;
}

export function storedText(
  key: string,
  storage: () => Storage = () => window.localStorage,
): SharedText {
  const attempt = <Result>(action: (place: Storage) => Result): Result | undefined => {
    try {
      return action(storage());
    } catch {
      return undefined;
    }
  };
  return {
    read: () => attempt((place) => place.getItem(key)) ?? undefined,
    write: (text) => attempt((place) => place.setItem(key, text)),
    remove: () => attempt((place) => place.removeItem(key)),
    follow(listener) {
      const hear = ({ key: changed }: StorageEvent) => {
        // Without a key the whole storage was cleared.
        if (changed === key || changed === null) listener();
      };
      globalThis.window?.addEventListener('storage', hear);
      return () => window.removeEventListener('storage', hear);
    },
  };
}

/** A record that is kept in a text as JSON. `parse` gets undefined for a missing or damaged value and gives the default. */
export function recordIn<Value>(text: StoredText, parse: (stored: unknown) => Value) {
  return {
    read(): Value {
      const stored = text.read();
      // A missing one is no error: to make one costs more than all the rest, and a start reads a dozen.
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

/** A list of texts kept on the device. Whatever else stands in it is left out. */
export const storedTexts = (key: string, storage?: () => Storage) =>
  storedRecord(
    key,
    (stored): string[] =>
      Array.isArray(stored) ? stored.filter((text) => typeof text === 'string') : [],
    storage,
  );

/** The keys on this device that begin with a prefix. */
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

/** Of keys in which a number follows the prefix, so many stay: those with the largest. */
export function keepNewestKeys(prefix: string, most: number): void {
  const numberOf = (key: string) => Number.parseInt(key.slice(prefix.length), 10);
  const keys = storedKeys(prefix).toSorted((one, other) => numberOf(other) - numberOf(one));
  for (const key of keys.slice(most)) storedText(key).remove();
}
