/** Characters as wide as two Latin letters. */
const wide = /[\u1100-\u11ff\u2e80-\ud7af\uf900-\ufaff\uff00-\uff60]/;

/** As much of a text as there is room for, in Latin letters: what a style sheet cuts off is cut differently in a picture. */
export function fitting(text: string, room: number): string {
  const characters = [...text.trim()];
  let width = 0;
  const end = characters.findIndex((character) => {
    width += wide.test(character) ? 2 : 1;
    return width > room;
  });
  return end < 0 ? characters.join('') : `${characters.slice(0, end).join('').trimEnd()}…`;
}
