import { storedRecord } from '#base/stored.ts';

/**
 * Reads and stores the width that the user has given to a panel on this device, in pixels. `read` returns undefined if
 * the user hasn't changed the width.
 */
export function persistedWidth(key: string) {
  const stored = storedRecord(key, (value) => {
    const width = Number(value);
    return Number.isFinite(width) && width > 0 ? width : undefined;
  });
  return {
    read: stored.read,
    /** Stores the width. Without a width, removes the stored one. */
    write: (width?: number) => (width === undefined ? stored.remove() : stored.write(width)),
  };
}
