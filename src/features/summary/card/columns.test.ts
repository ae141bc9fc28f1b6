/*
 * Checks how many columns fit a width and which column each section lands in.
 */
import { expect, test } from 'vitest';
import type { SummarySection } from '#models/summary/records.ts';
import { balanceColumns, columnsWithin } from './columns.ts';

/**
 * The weight is the length of the JSON, which adds 37 characters to the title here: a title of 100
 * weighs 137.
 */
const section = (id: string, length: number, kind = 'topics') =>
  ({ id, kind, title: 'x'.repeat(length) }) as unknown as SummarySection;

const ids = (columns: ReturnType<typeof balanceColumns>) =>
  columns.map((column) => column.map((each) => each.section.id).join(''));

// 379 / 380 rounds down to 0, which is raised to 1.
test.each([
  [0, 1],
  [379, 1],
  [760, 2],
  [1140, 3],
])('a width of %i has room for %i columns', (width, count) => {
  expect(columnsWithin(width)).toBe(count);
});

// In the second case the leading block weighs 420. The other column holds 274 before the last
// section, so it takes all three.
test.each([
  ['puts each section into the shortest column', [500, 100, 100, 100], 2, false, ['a', 'bcd']],
  ['counts the height of a leading block', [100, 100, 100], 2, true, ['', 'abc']],
  [
    'puts a short section below the leading block if the other column is longer',
    [900, 100],
    2,
    true,
    ['b', 'a'],
  ],
  ['creates no more columns than there are sections', [100, 100], 3, false, ['a', 'b']],
])('%s', (_, lengths, count, hasLeadingBlock, expected) => {
  const sections = lengths.map((length, index) => section('abcd'[index]!, length));
  expect(ids(balanceColumns(sections, count, hasLeadingBlock))).toEqual(expected);
});

// The main text counts as 320 and `b` as 437, so `c` joins `a`.
test('counts only a part of a long main text, because the rest is folded', () => {
  const sections = [section('a', 9000, 'full_content'), section('b', 400), section('c', 10)];
  expect(ids(balanceColumns(sections, 2, false))).toEqual(['ac', 'b']);
});
