/** Returns a text as inline code, so that Markdown doesn't interpret its characters. */
export function codeSpan(text: string): string {
  const longestRun = Math.max(0, ...(text.match(/`+/g) ?? []).map((run) => run.length));
  const fence = '`'.repeat(longestRun + 1);
  // Markdown removes a space from both ends if both have one, so add another space.
  const needsPadding = /^`|`$/.test(text) || (/^ .* $/s.test(text) && text.trim() !== '');
  const padding = needsPadding ? ' ' : '';
  return `${fence}${padding}${text.replace(/\r?\n/g, ' ')}${padding}${fence}`;
}
