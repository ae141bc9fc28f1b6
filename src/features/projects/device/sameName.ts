/**
 * The same for all names that some disk takes for one: they tell apart neither capitals (nor "ß" and "SS") nor the forms
 * of an accent.
 */
export const looseName = (path: string): string =>
  path.normalize('NFC').toLowerCase().toUpperCase().normalize('NFC');

/** "a" and "a/b" for "a/b/c". */
export const foldersAbove = (path: string): string[] =>
  path.split('/').flatMap((_, depth, parts) => (depth > 0 ? parts.slice(0, depth).join('/') : []));

const fileName = (path: string): string => path.slice(path.lastIndexOf('/') + 1).normalize('NFC');

/** Whether two paths differ only in how their folders are written. */
export const isSameFile = (one: string, other: string): boolean =>
  looseName(one) === looseName(other) && fileName(one) === fileName(other);
