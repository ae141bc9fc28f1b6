/*
 * Checks the pure placement calculations with plain numbers, without a page.
 */
import { expect, test } from 'vitest';
import { clampDock } from './dockPlacement.ts';
import { choosePopoverSide, shiftInside } from './popoverPlacement.ts';

// The window is 600 px high. In the third case both sides have 277 px, and a tie goes to the
// bottom.
test.each([
  { anchor: [100, 130], height: 200, side: 'bottom' },
  { anchor: [500, 530], height: 200, side: 'top' },
  { anchor: [285, 315], height: 900, side: 'bottom' },
  { anchor: [500, 530], height: 60, side: 'bottom' },
])('opens a panel of $height px at $anchor to the $side', ({ anchor, height, side }) => {
  const [top = 0, bottom = 0] = anchor;
  expect(choosePopoverSide({ top, bottom }, height, 600, 8)).toBe(side);
});

// The last panel is wider than the bounds. Its right edge would need -258, but the left edge wins
// with 8 - 50 = -42.
test.each([
  { panel: [100, 300], shift: 0 },
  { panel: [250, 450], shift: -58 },
  { panel: [-20, 180], shift: 28 },
  { panel: [50, 650], shift: -42 },
])('moves a panel at $panel by $shift px', ({ panel, shift }) => {
  const [left = 0, right = 0] = panel;
  expect(shiftInside({ left, right }, { left: 0, right: 400 }, 8)).toBe(shift);
});

test.each([
  { at: { left: 500, top: 300 }, lands: { left: 500, top: 300 } },
  { at: { left: -50, top: -50 }, lands: { left: 8, top: 20 } },
  { at: { left: 990, top: 790 }, lands: { left: 952, top: 588 } },
])('limits a dock dragged to $at to $lands', ({ at, lands }) => {
  const dock = { width: 40, height: 44 };
  expect(clampDock(at, dock, { width: 1000, height: 800 }, 168)).toEqual(lands);
  // Here the largest top would be 180 - 44 - 168 = -32, above the top margin, so the margin of 20
  // wins.
  expect(clampDock(at, dock, { width: 1000, height: 180 }, 168).top).toBe(20);
});
