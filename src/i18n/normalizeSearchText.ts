const latinAccents = /(?<=\p{Script=Latin}\p{M}*)\p{M}/gu;

/**
 * The text as searches compare it: wide letters, capitals, the accents of Latin letters, apostrophes and "œ" count as what any
 * keyboard writes. The marks of other scripts make other letters.
 */
export const normalizeSearchText = (text: string): string =>
  text
    .normalize('NFKD')
    .replaceAll(latinAccents, '')
    .normalize('NFKC')
    .toLowerCase()
    .replaceAll('œ', 'oe')
    .replaceAll(/[‘’ʼ]/g, "'")
    .trim();
