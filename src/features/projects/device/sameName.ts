/** The same for all names that some disks take for one: they tell apart neither capitals nor the forms of an accent. */
export const looseName = (path: string): string => path.normalize('NFC').toLowerCase();

/** The names of which the paths have more than one form. */
export function sharedNames(paths: Iterable<string>): Set<string> {
  const seen = new Set<string>();
  const shared = new Set<string>();
  for (const name of [...new Set(paths)].map(looseName)) {
    if (seen.has(name)) shared.add(name);
    seen.add(name);
  }
  return shared;
}

const fileName = (path: string): string => path.slice(path.lastIndexOf('/') + 1).normalize('NFC');

/** Whether two paths differ only in how their folders are written. */
export const isSameFile = (one: string, other: string): boolean =>
  looseName(one) === looseName(other) && fileName(one) === fileName(other);
