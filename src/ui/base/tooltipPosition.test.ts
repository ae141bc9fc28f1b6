/*
 * Checks the tooltip coordinates with plain numbers, without a browser layout.
 */
import { expect, test } from 'vitest';
import { tooltipPosition, tooltipPositionBeside } from './tooltipPosition.ts';

// In the middle, left is 100 + 20 - 50 = 70 and top is 100 - 6 - 20 = 74. Under the upper edge,
// top would be -16, so it becomes 40 + 6 = 46.
test.each([
  ['in the middle', { left: 100, top: 100 }, { left: 70, top: 74 }],
  ['under the upper edge', { left: 100, top: 10 }, { left: 70, top: 46 }],
  ['at the left edge', { left: 0, top: 100 }, { left: 8, top: 74 }],
  ['at the right edge', { left: 370, top: 100 }, { left: 292, top: 74 }],
])('keeps the tooltip of a button %s inside the page', (_, { left, top }, position) => {
  const button = { left, top, bottom: top + 30, width: 40 };
  expect(tooltipPosition(button, { width: 100, height: 20 }, { width: 400, height: 300 })).toEqual(
    position,
  );
});

// At the lower edge, 280 + 15 - 10 = 285 is capped at 300 - 8 - 20 = 272.
test.each([
  ['in the middle', 100, 105],
  ['at the lower edge', 280, 272],
])(
  'places the tooltip of a row %s beside the column, where it covers no other row',
  (_, top, hintTop) => {
    const position = tooltipPositionBeside(
      { top, height: 30 },
      { right: 200 },
      { width: 100, height: 20 },
      { width: 400, height: 300 },
    );
    expect(position).toEqual({ left: 206, top: hintTop });
  },
);
