/** The beginning of a text, without half a character at its end: strict readers refuse that. */
export const truncate = (text: string, most: number): string =>
  text.slice(0, most).replace(/[\uD800-\uDBFF]$/, '');

/** The same without half a word at its end, where the text has words with blanks between them. */
export function cutWords(text: string, most: number): string {
  const beginning = truncate(text, most);
  if (beginning.length === text.length || /\s/.test(text[beginning.length]!))
    return beginning.trim();
  return beginning.replace(/\s+\S*$/, '');
}
