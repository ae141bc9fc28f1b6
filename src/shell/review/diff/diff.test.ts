import { expect, test } from 'vitest';
import { countDiffStats, type DiffLine, diffLines } from './diffLines.ts';
import { pairSplitRows } from './pairSplitRows.ts';

/**
 * Writes a line as "-2 b" (removed, number 2 in the old text), "+2 x" (added, number 2 in the new text) or "=1:1 a"
 * (unchanged).
 */
const written = ({ kind, text, before, after }: DiffLine) =>
  ({
    added: `+${after} ${text}`,
    removed: `-${before} ${text}`,
    context: `=${before}:${after} ${text}`,
  })[kind];

test.each<[string, string, string[]]>([
  ['a\nb\nc', 'a\nx\nc', ['=1:1 a', '-2 b', '+2 x', '=3:3 c']],
  ['a\nb', 'a\nb\nc\n', ['=1:1 a', '=2:2 b', '+3 c']],
  ['', 'a\nb\n\n', ['+1 a', '+2 b', '+3 ']],
  ['a\r\nb\rc', 'a\nb\nc', ['=1:1 a', '=2:2 b', '=3:3 c']],
  // The lines have swapped places, so only one of them can stay unchanged: the one that comes first in the old text.
  ['a\nb', 'b\na', ['+1 b', '=1:2 a', '-2 b']],
  ['a\nb\nc\nd', 'd\nb\na\nc', ['+1 d', '+2 b', '=1:3 a', '-2 b', '=3:4 c', '-4 d']],
  // The unchanged lines at the start and at the end must not overlap.
  ['a\na', 'a\na\na', ['=1:1 a', '=2:2 a', '+3 a']],
])('finds the changes from %j to %j', (before, after, lines) => {
  expect(diffLines(before, after).map(written)).toEqual(lines);
});

test("if too many lines differ, doesn't compare them one by one", () => {
  const lines = (count: number, name: string) =>
    Array.from({ length: count }, (_, index) => (index === 5 ? 'same' : `${name}${index}`)).join(
      '\n',
    );
  const compared = diffLines(lines(2000, 'old'), lines(2000, 'new'));
  expect(countDiffStats(compared)).toEqual({ added: 1999, removed: 1999 });
  const given = diffLines(lines(2001, 'old'), lines(2000, 'new'));
  expect(given.map(({ kind }) => kind).lastIndexOf('removed')).toBe(2000);
  expect(countDiffStats(given)).toEqual({ added: 2000, removed: 2001 });
});

test('the split view shows added lines beside the removed ones', () => {
  const rows = pairSplitRows(diffLines('a\nb\nc\nz', 'a\n1\n2\n3\nz\nend'));
  expect(rows.map(({ before, after }) => [before?.text, after?.text])).toEqual([
    ['a', 'a'],
    ['b', '1'],
    ['c', '2'],
    [undefined, '3'],
    ['z', 'z'],
    [undefined, 'end'],
  ]);
});
