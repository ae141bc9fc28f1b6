/*
 * Exercises the parser for structured blocks from both sides: contents at the edge of what it
 * accepts, and contents it must answer with undefined. Small builders produce valid parts, and the
 * cases bend them through arguments or spreads. The result's type is compared for accepted blocks,
 * so these cases don't check the parsed fields themselves.
 */
import { expect, test } from 'vitest';
import type { LiveSummaryBlock, LiveSummaryCausalSource } from '#models/liveSummary/model.ts';
import { parseLiveSummaryStructuredContent } from './structuredContent.ts';

const source: LiveSummaryCausalSource = {
  text: 'The fan is loud',
  locator: { kind: 'transcript', segment_id: 's1', start_ms: 0, duration_ms: 1 },
};

/**
 * Serialises the content, so that each case passes through JSON.parse as well. Only index 0 of
 * causal_sources holds a source, and index 1 is a hole. Because `more` is spread last, it can
 * replace any of the defaults.
 */
const blockOf = (
  block_type: LiveSummaryBlock['block_type'],
  content: unknown,
  more: Partial<LiveSummaryBlock> = {},
): LiveSummaryBlock => ({
  block_id: 'b',
  block_type,
  markdown: '',
  content_format: 'json',
  content: JSON.stringify(content),
  segment_ids: [],
  causal_sources: [source, undefined],
  ...more,
});

const table = (rows: number, cells = 2) => ({
  caption: '',
  headers: ['Who', 'What'],
  rows: Array.from({ length: rows }, () => Array.from({ length: cells }, () => 'x')),
});
const branch = (status: string, ...source_indices: number[]) => ({
  text: 'Dust',
  status,
  source_indices,
});
const causes = (...branches: object[]) => ({ title: 'Why it is hot', branches });
const node = { label: 'May' };
const card = { title: 'A', items: ['1'] };

// The table has 15 rows, the most allowed. The cards carry an unknown key, which the reader
// ignores, and the first node has no description. Three branches are the fewest allowed, and they
// may share a source.
test.each([
  ['table', table(15)],
  ['card_grid', { label: 'Ideas', cards: [card, card], colour: 'ignored' }],
  ['timeline', { label: 'Plan', nodes: [node, { ...node, description: 'We move' }] }],
  [
    'causal_analysis',
    causes(branch('confirmed_cause', 0), branch('hypothesis', 0), branch('hypothesis', 0)),
  ],
] as const)('reads a %s', (type, content) => {
  expect(parseLiveSummaryStructuredContent(blockOf(type, content))?.type).toBe(type);
});

// The table with one column also has one cell in each row, so that only the number of headers is
// wrong. The last case has a valid table, but no reader exists for its block type.
test.each([
  ['a table with too many rows', 'table', table(16)],
  ['a table with a missing cell', 'table', table(2, 1)],
  ['a table with only one column', 'table', { ...table(2, 1), headers: ['Who'] }],
  ['a blank label', 'timeline', { label: ' ', nodes: [node, node] }],
  [
    'a title with a line break',
    'card_grid',
    { label: 'x', cards: [card, { ...card, title: 'a\nb' }] },
  ],
  ['a card without items', 'card_grid', { label: 'x', cards: [card, { title: 'a', items: [] }] }],
  [
    'causes that are only hypotheses',
    'causal_analysis',
    causes(branch('hypothesis', 0), branch('hypothesis', 0), branch('hypothesis', 0)),
  ],
  [
    'a cause whose source is missing',
    'causal_analysis',
    causes(branch('confirmed_cause', 1), branch('hypothesis', 0), branch('hypothesis', 0)),
  ],
  [
    'a cause with the same source twice',
    'causal_analysis',
    causes(branch('confirmed_cause', 0, 0), branch('hypothesis', 0), branch('hypothesis', 0)),
  ],
  ['a table in a block of another type', 'point', table(2)],
] as const)('rejects %s', (_, type, content) => {
  expect(parseLiveSummaryStructuredContent(blockOf(type, content))).toBeUndefined();
});

test('accepts a translation only if nothing but its texts has changed', () => {
  // The displayed content stays table(2), while the fallback plays the part of the original.
  const shown = (fallback: object, more = {}) =>
    parseLiveSummaryStructuredContent(
      blockOf('table', table(2), {
        translated: true,
        content_translated: true,
        fallback_content: JSON.stringify(fallback),
        ...more,
      }),
    );
  expect(shown({ ...table(2), caption: 'Wer macht was' })).toBeDefined();
  expect(shown(table(3))).toBeUndefined();
  expect(shown(table(2), { content_translated: false })).toBeUndefined();
});
