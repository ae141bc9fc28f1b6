/** Where the browser moves the caret when a key is pressed. The last two keys also delete the text on the way. */
export const caretMoves: Partial<Record<string, [direction: string, unit: string]>> = {
  ArrowLeft: ['left', 'character'],
  ArrowRight: ['right', 'character'],
  ArrowUp: ['backward', 'line'],
  ArrowDown: ['forward', 'line'],
  Home: ['backward', 'lineboundary'],
  End: ['forward', 'lineboundary'],
  Backspace: ['backward', 'character'],
  Delete: ['forward', 'character'],
};

/** Whether a key press moves the caret or deletes text. */
export const isCaretMove = ({
  key,
  altKey,
  ctrlKey,
  metaKey,
  isComposing,
}: KeyboardEvent): boolean => key in caretMoves && !altKey && !ctrlKey && !metaKey && !isComposing;
