import { truncate } from '#base/truncate.ts';
import { hideEscaped, showEscaped } from '#ui/markdown/escapedSigns.ts';
import { withoutMarks } from '#ui/markdown/markdownPlainText.ts';
import { withoutCounts } from '#ui/markdown/withoutCounts.ts';

const longestSource = 2000;
const longestPreview = 400;

/**
 * Replacements that remove Markdown syntax. The order matters, because each works on the result of the previous one.
 */
const rewrites: [pattern: RegExp, replacement: string][] = [
  [/```[\s\S]*?```/g, ' '],
  [/!\[([^\]]*)\]\([^)]*\)/g, '$1'],
  [/\[([^\]]*)\]\([^)]*\)/g, '$1'],
  [/^\s{0,3}([-*_])\s*(?:\1\s*){2,}$/gm, ' '],
  // Headings, quotes and bullets
  [/^\s{0,3}#{1,6}\s+/gm, ''],
  [/^\s{0,3}>\s?/gm, ''],
  [/^\s{0,3}[-*+]\s+/gm, ''],
];

/** Returns the beginning of a Markdown text as plain text on one line. */
export function markdownPreviewText(markdown: string): string {
  let text = withoutCounts(hideEscaped(markdown.slice(0, longestSource)));
  for (const [pattern, replacement] of rewrites) text = text.replace(pattern, replacement);
  return truncate(showEscaped(withoutMarks(text)).replace(/\s+/g, ' ').trim(), longestPreview);
}
