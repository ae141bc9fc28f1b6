const han = String.raw`\p{sc=Han}\p{sc=Hira}\p{sc=Kana}ー`;

/** A letter of a script that puts no blanks between words. */
export const unspaced = new RegExp(
  String.raw`[${han}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmr}\p{sc=Mymr}]`,
  'u',
);

const pieces = new RegExp(String.raw`[${han}][ー\p{P}]*\s*|[^\s${han}]+\s*|\s+`, 'gu');

/** The text in pieces between which a line may end: in Chinese and Japanese, after each letter. */
export const linePieces = (text: string): string[] => text.match(pieces) ?? [];
