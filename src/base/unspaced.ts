const han = String.raw`\p{sc=Han}\p{sc=Hira}\p{sc=Kana}ー`;

/** A letter of a script that puts no blanks between words. */
export const unspaced = new RegExp(
  String.raw`[${han}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmr}\p{sc=Mymr}]`,
  'u',
);

const opening = String.raw`[\p{Ps}\p{Pi}]`;
const pieces = new RegExp(
  String.raw`${opening}*[${han}](?:(?!${opening})[ー\p{P}])*\s*|(?:(?!${opening}+[${han}])[^\s${han}])+\s*|\s+`,
  'gu',
);

/** The text in pieces between which a line may end: in Chinese and Japanese, after each letter. Brackets stay with what is in them. */
export const linePieces = (text: string): string[] => text.match(pieces) ?? [];
