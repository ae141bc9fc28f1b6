/*
 * Checks the parser against short path strings: how it splits numbers, fills in implied commands,
 * mirrors control points and ends outlines, and which message and position it reports for bad
 * input.
 */
import { expect, test } from 'vitest';
import { parseSvgPath } from './pathData.ts';

test.each([
  [
    'numbers after a move are lines',
    'M0 0 10 0 10 10',
    [
      ['L', 10, 0],
      ['L', 10, 10],
    ],
  ],
  ['numbers after a relative move are relative lines', 'm1 1 2 0', [['L', 3, 1]]],
  [
    'horizontal and vertical lines keep the other coordinate',
    'M1 2h3V9',
    [
      ['L', 4, 2],
      ['L', 4, 9],
    ],
  ],
  ['no separator is needed after a flag', 'M0 0A5 5 0 1010 0', [['A', 5, 5, 0, 1, 0, 10, 0]]],
  [
    'no separator is needed before a sign or a second decimal point',
    'M.5.5L-1-2e1',
    [['L', -1, -20]],
  ],
  [
    'a smooth cubic curve mirrors the previous control point',
    'M0 0c0 1 1 2 2 2s2 3 2 4',
    [
      ['C', 0, 1, 1, 2, 2, 2],
      ['C', 3, 2, 4, 5, 4, 6],
    ],
  ],
  [
    'a smooth quadratic curve mirrors only the control point of a quadratic curve',
    'M0 0T2 0Q3 1 4 0T6 0',
    [
      ['Q', 0, 0, 2, 0],
      ['Q', 3, 1, 4, 0],
      ['Q', 5, -1, 6, 0],
    ],
  ],
])('%s', (_case, data, segments) => {
  expect(parseSvgPath(data).map(({ segs }) => segs)).toEqual([segments]);
});

// Z moves the current point back to 1,1, so the line to 3,3 starts a second outline there. The
// final M9 9 draws nothing and is left out.
test('ends a closed outline, and starts the next one at the same point if no move follows', () => {
  expect(parseSvgPath('M1 1 5 1ZL3 3 M9 9')).toEqual([
    { x0: 1, y0: 1, segs: [['L', 5, 1]], closed: true },
    { x0: 1, y0: 1, segs: [['L', 3, 3]], closed: false },
  ]);
});

// The position is where reading stopped. L1 2 fails at 4 because both numbers are read before the
// missing move is noticed, but 5 5 fails at 0.
test.each([
  ['M0 0 L10 0 Z 5', 'stray data after Z at d[13]'],
  ['L1 2', 'path must start with M/m at d[4]'],
  ['5 5', 'path must start with M/m at d[0]'],
  ['M1e 2', 'expected number at d[2]'],
  ['M0 0A5 5 0 2 0 1 1', 'expected arc flag (0|1) at d[11]'],
])('throws an error for "%s"', (data, reason) => {
  expect(() => parseSvgPath(data)).toThrow(`morphicons: ${reason}`);
});
