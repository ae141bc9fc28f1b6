/** The beginning of a text, at most so many UTF-16 units long. It never ends in half an emoji. */
export const firstCharacters = (text: string, length: number): string =>
  text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '');
