/*
 * Checks the text that remains after Markdown is prepared for paper and stripped of its
 * formatting.
 */
import { expect, test } from 'vitest';
import { paperMarkdown, plainTextOf } from './paperMarkdown.ts';

// Blocks are joined without a separator, so the footnote mark `[1]` directly meets the label `[1]`
// of the note.
test.each([
  ['3~5 days, 10~20 days', '3~5 days, 10~20 days'],
  ['我们**决定：**搬家', '我们决定：搬家'],
  ['Tea &amp; milk', 'Tea & milk'],
  ['one\ntwo<br>three', 'one\ntwo\nthree'],
  ['[a] note[^1]\n\n[a]: https://example.com\n[^1]: Later', 'a note[1][1] Later'],
  ['|a|b|\n|-|-|\n|c|', 'abc'],
])('writes %j as the page shows it', (markdown, words) => {
  expect(paperMarkdown(markdown).map(plainTextOf).join('')).toBe(words);
});
