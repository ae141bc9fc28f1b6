import { unspaced } from './unspaced.ts';

/** The beginning of a text, without half a character at its end: strict readers refuse that. */
export const truncate = (text: string, most: number): string =>
  text.slice(0, most).replace(/[\uD800-\uDBFF]$/, '');

/** The same without half a word at its end. */
export function cutWords(text: string, most: number): string {
  const beginning = truncate(text, most);
  const isCutAnywhere = unspaced.test([...beginning].at(-1) ?? '');
  if (isCutAnywhere || beginning.length === text.length || /\s/.test(text[beginning.length]!))
    return beginning.trim();
  return beginning.replace(/\s+\S*$/, '');
}
