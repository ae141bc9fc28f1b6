import { joinedLetter } from '#base/unspaced.ts';

const letter = `(?:${joinedLetter.source})`;

/**
 * Matches the end of an address that is followed by text without a space, as in Chinese and Japanese: a punctuation mark
 * that isn't ASCII, or a Chinese, Japanese or Korean letter after a Latin letter or digit. Names belong to the address:
 * of a file or folder, such as "Q3报告.pdf" or "2027年/", and those with a dash or dot inside, such as "2020–21".
 */
const end = new RegExp(
  String.raw`[?!.,:*_~'"]*(?![!-~]|[–·・][\p{L}\p{N}_])\p{P}|(?<=[a-z\d])${letter}(?![\p{L}\p{N}_-]*(?:/|\.[a-z\d]+(?![\p{L}.])))`,
  'iu',
);

/** Returns the length of an address that is written without a space before the next words. */
export function addressLength(text: string): number {
  const endIndex = text.search(end);
  return endIndex < 0 ? text.length : endIndex;
}
