/**
 * Returns a key that is the same for different spellings of a name. Case, character width and spaces make no
 * difference.
 */
export const personNameKey = (name: string): string =>
  name.normalize('NFKC').toLocaleLowerCase().replaceAll(/\s/g, '');
