/** A text as inline code, which Markdown leaves as it is. */
export function codeSpan(text: string): string {
  const longestRun = Math.max(0, ...(text.match(/`+/g) ?? []).map((run) => run.length));
  const fence = '`'.repeat(longestRun + 1);
  // Markdown takes one space off both ends, where both have one.
  const needsPadding = /^`|`$/.test(text) || (/^ .* $/s.test(text) && text.trim() !== '');
  const padding = needsPadding ? ' ' : '';
  return `${fence}${padding}${text.replace(/\r?\n/g, ' ')}${padding}${fence}`;
}
