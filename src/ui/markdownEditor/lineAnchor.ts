/** A clicked line of a text on the screen. */
export interface LineAnchor {
  /** -1 if the character before the caret is in the line, and 1 if the character after the caret is. */
  side: -1 | 1;
  /** The vertical position of the line. */
  y: number;
}

function middleOf(text: Text, index: number): number | undefined {
  const character = document.createRange();
  character.setStart(text, index);
  character.setEnd(text, index + 1);
  const { top, bottom, height } = character.getBoundingClientRect();
  return height > 0 ? (top + bottom) / 2 : undefined;
}

/**
 * Returns the line that was clicked at the height `y`. Where a line wraps, the characters before and after the caret are
 * in different lines, so the character that is nearer to the click decides.
 */
export function lineAnchorAt(text: Text, caretOffset: number, y: number): LineAnchor | undefined {
  const before = caretOffset > 0 ? middleOf(text, caretOffset - 1) : undefined;
  const after = caretOffset < text.length ? middleOf(text, caretOffset) : undefined;
  if (before === undefined) return after === undefined ? undefined : { side: 1, y: after };
  const isAfterNearer = after !== undefined && Math.abs(after - y) < Math.abs(before - y);
  return isAfterNearer ? { side: 1, y: after } : { side: -1, y: before };
}
