const han = String.raw`\p{sc=Han}\p{sc=Hira}\p{sc=Kana}ー`;

/** Matches a letter of a script that doesn't put spaces between words. */
export const unspaced = new RegExp(
  String.raw`[${han}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmr}\p{sc=Mymr}]`,
  'u',
);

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
