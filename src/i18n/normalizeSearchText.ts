/** The text as searches compare it: full-width and half-width letters, capital and small ones are the same. */
export const normalizeSearchText = (text: string): string =>
  text.normalize('NFKC').toLowerCase().trim();
