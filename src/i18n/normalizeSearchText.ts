const latinAccents = /(?<=\p{Script=Latin}\p{M}*)\p{M}/gu;

/** Latin letters that are more than another one with an accent. */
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

/**
 * The text as searches compare it: wide letters, capitals, the accents of Latin letters, apostrophes and letters like "œ"
 * count as what any keyboard writes. The marks of other scripts make other letters.
 */
export const normalizeSearchText = (text: string): string =>
  text
    .normalize('NFKD')
    .replaceAll(latinAccents, '')
    .normalize('NFKC')
    .toLowerCase()
    .replaceAll(/[æœßøłđðþı]/g, (letter) => plainLetters[letter]!)
    .replaceAll(/[‘’ʼ]/g, "'")
    .trim();
