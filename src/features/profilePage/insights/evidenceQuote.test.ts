/*
 * Checks how a raw quote is split into a title and a plain text, and that very long quotes don't
 * slow this down. The samples mix English and Chinese field names, with metadata before and after
 * the spoken words.
 */
import { expect, test } from 'vitest';
import { cleanEvidenceQuote } from './evidenceQuote.ts';

// Each row holds the quote, the expected title and the expected text. A heading becomes the title
// if nothing comes before it, but is dropped after an introduction.
test.each([
  [
    'title: Weekly sync type: MOMENT_TYPE_CONVERSATION time: 2025-03-01 10:00 We will ship',
    'Weekly sync',
    'We will ship',
  ],
  ['标题：周会 类型：对话 时间：2025-03-01 我们要发布', '周会', '我们要发布'],
  ['Intro text ## Plan - first - second', '', 'Intro text\nfirst\nsecond'],
  ['## Plan - first - second', 'Plan - first - second', ''],
  ['title: A\nstatus: done\nplain text', 'A', 'plain text'],
  ['Said it.\ntype: SOURCE_TYPE_NOTE created_at: 2025-03-01T10:00:00Z', '', 'Said it.'],
  [
    'Said it. title:Sync type:MOMENT_TYPE_NOTE created_at:2025-03-01 type:SOURCE_TYPE_NOTE',
    'Sync',
    'Said it.',
  ],
  [
    'Said it. title: Sync type: MOMENT_TYPE_NOTE created_at: 2025-03-01T10:00:00Z type: SOURCE_TYPE_NOTE',
    'Sync',
    'Said it.',
  ],
  ['> - **Bold** and `code` in [a link](https://example.com)', '', 'Bold and code in a link'],
  ['a well-known - thing', '', 'a well-known - thing'],
  ['正文：说过的话', '', '说过的话'],
])('removes metadata and Markdown from %j', (quote, title, text) => {
  expect(cleanEvidenceQuote(quote)).toEqual({ title, text });
});

// If the search took quadratic time, the test would time out.
test.each(['title: type:', ' ', '# ', '[', '> - ', 'title:a\n', '`*_'])(
  'reads a quote that begins with many %j in linear time',
  (part) => {
    // The last word may land in the title or in the text, depending on the repeated part, so both
    // are joined before the check.
    const { title, text } = cleanEvidenceQuote(`${part.repeat(200_000)}said`);
    expect((title + text).endsWith('said')).toBe(true);
  },
);
