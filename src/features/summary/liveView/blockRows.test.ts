/*
 * Checks how points are grouped into rows, and the text rules beside it: splitting labelled lists
 * and repairing bold text.
 */
import { expect, test } from 'vitest';
import { blockRows } from './blockRows.ts';
import { repairBoldSpacing, splitLabelledList } from './blockText.ts';
import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';

const point = (block_id: string, more: Partial<LiveSummaryBlock> = {}): LiveSummaryBlock => ({
  block_id,
  block_type: 'point',
  markdown: block_id,
  segment_ids: [],
  ...more,
});

test('groups short points under a key that stays the same while more points arrive', () => {
  const blocks = [
    point('a'),
    point('b', { kind: 'info' }),
    point('table', { block_type: 'table' }),
    point('c'),
    point('d', { kind: 'decision' }),
    point('e', { markdown: '- **待办：** 买票' }),
  ];
  // `c` starts a new list named after the table before it. `d` stands alone because of its kind,
  // and `e` because its text begins with a special label, although its kind counts as `info`.
  expect(blockRows(blocks).map(({ key, blocks: row }) => [key, row.length])).toEqual([
    ['compact:start', 2],
    ['table', 1],
    ['compact:after:table', 1],
    ['d', 1],
    ['e', 1],
  ]);
});

test.each([
  ['**Who：** Ann\n\n**When**: May', ['**Who：** Ann', '**When**: May']],
  ['**Who:** Ann\n  **When:** May', ['**Who:** Ann', '**When:** May']],
  ['**Who:** Ann', undefined],
  ['**Who:** Ann\n\nand Ben', undefined],
])('splits %j into a list only if each part has a label', (text, parts) => {
  expect(splitLabelledList(text)).toEqual(parts);
});

// Only the first text changes. In the last one, a space follows the closing asterisks, so they are
// not taken for bold text.
test.each([
  ['**Plan: **we move', '**Plan:** we move'],
  ['**a**b **c**', '**a**b **c**'],
  ['**a** b', '**a** b'],
  ['2 ** 3 ** 4', '2 ** 3 ** 4'],
])('repairs the spaces beside bold text in %j', (text, repaired) => {
  expect(repairBoldSpacing(text)).toBe(repaired);
});
