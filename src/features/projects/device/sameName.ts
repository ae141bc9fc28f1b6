/**
 * Returns the same text for names that some disks treat as equal, because they differ only in case or in the Unicode
 * form of accents.
 */
export const looseName = (path: string): string =>
  path.normalize('NFC').toLowerCase().toUpperCase().normalize('NFC');

/** Returns all parent folders of a path, such as "a" and "a/b" for "a/b/c". */
export const foldersAbove = (path: string): string[] =>
  path.split('/').flatMap((_, depth, parts) => (depth > 0 ? parts.slice(0, depth).join('/') : []));

/**
 * Returns a function that checks whether a file must be deleted before the arriving files are written, because one of
 * them needs its name for a file or a folder.
 */
export function isInTheWayOf(arriving: readonly string[]): (path: string) => boolean {
  const names = new Set(arriving.map(looseName));
  const folders = new Set([...names].flatMap(foldersAbove));
  return (path) => {
    const name = looseName(path);
    return folders.has(name) || [name, ...foldersAbove(name)].some((each) => names.has(each));
  };
}

const fileName = (path: string): string => path.slice(path.lastIndexOf('/') + 1).normalize('NFC');

/** Whether two paths differ only in the case or accents of their folders. */
export const isSameFile = (one: string, other: string): boolean =>
  looseName(one) === looseName(other) && fileName(one) === fileName(other);
