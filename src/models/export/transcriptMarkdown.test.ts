/*
 * Checks that the Markdown of a note is kept while spoken text is escaped, and that the summary's
 * title can stand in for a missing name.
 */
import { expect, test } from 'vitest';
import { paperMarkdown, plainTextOf } from './paperMarkdown.ts';
import type { TranscriptSource } from './transcriptItems.ts';
import { transcriptMarkdown } from './transcriptMarkdown.ts';

/**
 * The detail is spread into the moment too, so that `type` is found there.
 */
const about = (detail: object) =>
  ({ sources: [], ...detail, moment: { title: 'Tea', ...detail } }) as unknown as TranscriptSource;

test('keeps the Markdown of a note', () => {
  const note = about({ type: 'note', sources: [{ type: 'text', text: '- **Green**' }] });
  expect(transcriptMarkdown(note)).toBe('# Tea\n\n- **Green**\n');
});

test('uses the title of the summary for a moment that has no name yet', () => {
  const note = { ...about({ type: 'note' }), summary_document: { title: 'Green tea' } };
  const unnamed = { ...note, moment: { ...note.moment, title: 'Recording · 09:05' } };
  expect(transcriptMarkdown(unnamed as TranscriptSource)).toMatch(/^# Green tea\n/);
});

test.each([
  '1. May was *hot*',
  '# one, [two](three) <b>',
  '- no_one_ said `that` ~~ever~~',
  '===',
  '\\*',
  'in *https://x.org/tide_tables.html?a[0]=~b~|c*',
])('escapes spoken text that looks like Markdown: %s', (text) => {
  const said = about({ editable_transcript: { segments: [{ text, start_ms: 5000 }] } });
  // The speaker line is a block of its own, so the last block is the spoken text. Parsed again, it
  // must be one paragraph with the original characters.
  const [last] = paperMarkdown(transcriptMarkdown(said)).slice(-1);
  expect(last!.type).toBe('paragraph');
  expect(plainTextOf(last!)).toBe(text);
});
