const han = String.raw`\p{sc=Han}\p{sc=Hira}\p{sc=Kana}ー`;

/** Matches a letter of a script that doesn't put spaces between words. */
export const unspaced = new RegExp(
  String.raw`[${han}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmr}\p{sc=Mymr}]`,
  'u',
);

/**
 * Matches a letter of a language that doesn't separate all words by spaces. In Korean, a word may contain several
 * others, and its writers don't agree on the spaces.
 */
export const joinedLetter = new RegExp(`${unspaced.source}|\\p{sc=Hang}`, 'u');

const innerSpaces = new RegExp(
  String.raw`(?<=${joinedLetter.source})[^\S\n]+(?=${joinedLetter.source})`,
  'gu',
);

/** Removes the spaces between words of these languages, so that "山田 太郎" becomes "山田太郎". */
export const joinWords = (text: string): string => text.replaceAll(innerSpaces, '');

const opening = String.raw`[\p{Ps}\p{Pi}]`;
const pieces = new RegExp(
  String.raw`${opening}*[${han}](?:(?!${opening})[ー\p{P}])*\s*|(?:(?!${opening}+[${han}])[^\s${han}])+\s*|\s+`,
  'gu',
);

/**
 * Splits a text at the places where a line may end. In Chinese and Japanese that is after each letter. Brackets stay
 * with the text inside them.
 */
export const linePieces = (text: string): string[] => text.match(pieces) ?? [];
