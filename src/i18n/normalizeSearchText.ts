const latinAccents = /(?<=\p{Script=Latin}\p{M}*)\p{M}/gu;

/** Latin letters that don't consist of a base letter and an accent, so normalisation leaves them as they are. */
const plainLetters: Record<string, string> = {
  æ: 'ae',
  œ: 'oe',
  ß: 'ss',
  ø: 'o',
  ł: 'l',
  đ: 'd',
  ð: 'd',
  þ: 'th',
  ı: 'i',
};

/** Matches the invisible characters that texts from web pages and PDF files have where a word may be hyphenated. */
export const softHyphens = /[\u00ad\ufffe]/g;

/**
 * Returns a text in the form in which searches compare it: in lower case, without Latin accents and soft hyphens, and
 * with plain apostrophes and hyphens.
 */
export const normalizeSearchText = (text: string): string =>
  text
    .normalize('NFKD')
    .replaceAll(latinAccents, '')
    .normalize('NFKC')
    .toLowerCase()
    .replaceAll(/[æœßøłđðþı]/g, (letter) => plainLetters[letter]!)
    .replaceAll(softHyphens, '')
    .replaceAll(/[‘’ʼ]/g, "'")
    .replaceAll(/[\u2010-\u2015]/g, '-')
    .trim();
