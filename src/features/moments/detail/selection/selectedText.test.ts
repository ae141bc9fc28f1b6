/*
 * Checks the button's place in a window 800 wide: centred 44 above the selection or 8 below it,
 * and at least 48 from the sides, so a centre of 790 becomes 752.
 */
import { expect, test } from 'vitest';
import { buttonPlace } from './selectedText.ts';

test.each([
  [
    'above the selection',
    { left: 300, width: 100, top: 200, bottom: 220 },
    { left: 350, top: 156 },
  ],
  [
    'below a selection at the top',
    { left: 300, width: 100, top: 40, bottom: 60 },
    { left: 350, top: 68 },
  ],
  [
    'inside the left edge of the window',
    { left: 0, width: 20, top: 200, bottom: 220 },
    { left: 48, top: 156 },
  ],
  [
    'inside the right edge of the window',
    { left: 780, width: 20, top: 200, bottom: 220 },
    { left: 752, top: 156 },
  ],
])('places the button %s', (_, bounds, place) => {
  expect(buttonPlace(bounds, 800)).toEqual(place);
});
