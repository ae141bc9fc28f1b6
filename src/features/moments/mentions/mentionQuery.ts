/** The text after an at sign, with which the user searches for a moment to mention. */
export interface MentionQuery {
  /** Position of the at sign. */
  start: number;
  /** Position of the caret. */
  end: number;
  query: string;
}

/**
 * Returns the mention that ends at the caret, or undefined. At signs in email addresses and links don't start a
 * mention.
 */
export function mentionQueryAt(
  text: string,
  selectionStart: number,
  selectionEnd = selectionStart,
): MentionQuery | undefined {
  if (selectionStart !== selectionEnd) return undefined;
  const mention = /(?<![\w@＠/.:+-])[@＠]([^@＠\n\r]*)$/.exec(text.slice(0, selectionStart));
  return mention
    ? { start: mention.index, end: selectionStart, query: mention[1]!.trim() }
    : undefined;
}
