import { unspaced } from './unspaced.ts';

/** The beginning of a text, without half a character at its end: strict readers refuse that. */
export const truncate = (text: string, most: number): string =>
  text.slice(0, most).replace(/[\uD800-\uDBFF]$/, '');

/** The same without half a word at its end, or a sign behind which more would follow. */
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
