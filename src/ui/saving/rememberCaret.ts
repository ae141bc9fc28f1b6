import { commonLines } from '#base/commonLines.ts';

/** Returns the new index of a place in a text after another user has changed the lines around it. */
function placeAfter(before: string, after: string, caret: number): number {
  const above = before.slice(0, caret).split('\n');
  const lines = after.split('\n');
  const kept = commonLines(before.split('\n'), lines).find(([old]) => old === above.length - 1);
  if (!kept) return Math.min(caret, after.length);
  return [...lines.slice(0, kept[1]), above.at(-1)].join('\n').length;
}

/**
 * Remembers the position of the caret. Returns a function that restores the position after the text around it has
 * changed.
 */
export function rememberCaret(): () => void {
  const field = document.activeElement;
  if (!(field instanceof HTMLTextAreaElement)) return () => {};
  const { value, selectionStart, selectionEnd } = field;
  return () => {
    if (field.value === value || document.activeElement !== field) return;
    const placeOf = (caret: number) => placeAfter(value, field.value, caret);
    field.setSelectionRange(placeOf(selectionStart), placeOf(selectionEnd));
  };
}
