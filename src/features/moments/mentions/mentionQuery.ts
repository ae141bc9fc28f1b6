/** What the user types after an at sign to mention a moment. */
export interface MentionQuery {
  /** Where the at sign stands. */
  start: number;
  /** Where the caret stands. */
  end: number;
  query: string;
}

/** The mention that ends at the caret. The at signs of addresses and links begin none. */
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
