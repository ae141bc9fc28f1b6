/** Characters that are as wide as two Latin letters, such as Chinese ones. */
const wide = /[\u1100-\u11ff\u2e80-\ud7af\uf900-\ufaff\uff00-\uff60]/;

/**
 * Shortens a text to a width, measured in Latin letters. CSS can't do this here, because it would cut the text at
 * another place in the exported picture.
 */
export function fitting(text: string, room: number): string {
  const characters = [...text.trim()];
  let width = 0;
  const end = characters.findIndex((character) => {
    width += wide.test(character) ? 2 : 1;
    return width > room;
  });
  return end < 0 ? characters.join('') : `${characters.slice(0, end).join('').trimEnd()}…`;
}
