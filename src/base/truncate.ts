import { unspaced } from './unspaced.ts';

/**
 * Returns the first `most` characters of a text. Half of a surrogate pair at the end is removed, because strict parsers
 * reject it.
 */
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
