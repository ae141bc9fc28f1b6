import { storedRecord } from '#base/stored.ts';

/** How wide the user has drawn something, in pixels, kept on the device; nothing where they have not. */
export function persistedWidth(key: string) {
  const stored = storedRecord(key, (value) => {
    const width = Number(value);
    return Number.isFinite(width) && width > 0 ? width : undefined;
  });
  return {
    read: stored.read,
    /** Without a width, it is forgotten. */
    write: (width?: number) => (width === undefined ? stored.remove() : stored.write(width)),
  };
}
