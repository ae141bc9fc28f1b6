/** The same for all names that some disks take for one: they tell apart neither capitals nor the forms of an accent. */
export const looseName = (path: string): string => path.normalize('NFC').toLowerCase();

const fileName = (path: string): string => path.slice(path.lastIndexOf('/') + 1).normalize('NFC');

/** Whether two paths differ only in how their folders are written. */
export const isSameFile = (one: string, other: string): boolean =>
  looseName(one) === looseName(other) && fileName(one) === fileName(other);
