/** The beginning of a text, without half a character at its end: strict readers refuse that. */
export const cutText = (text: string, most: number): string =>
  text.slice(0, most).replace(/[\uD800-\uDBFF]$/, '');
