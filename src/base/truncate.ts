import { unspaced } from './unspaced.ts';

/** Returns the beginning of a text. It never ends with half of a surrogate pair, because strict parsers reject that. */
export const truncate = (text: string, most: number): string =>
  text.slice(0, most).replace(/[\uD800-\uDBFF]$/, '');

/** Returns the beginning of a text, cut between two words and without a comma, dash or the like at the end. */
export function cutWords(text: string, most: number): string {
  const beginning = truncate(text, most);
  if (beginning.length === text.length) return beginning.trim();
  const isCutAnywhere = unspaced.test([...beginning].at(-1)!);
  const isWhole = isCutAnywhere || /\s/.test(text[beginning.length]!);
  return (isWhole ? beginning : beginning.replace(/\s+\S*$/, '')).replace(
    /[\s,;:–—、，；：]+$/,
    '',
  );
}
