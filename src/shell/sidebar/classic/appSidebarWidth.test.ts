/*
 * Checks how stored texts and requested widths are turned into widths within the limits.
 */
import { expect, test } from 'vitest';
import { readSidebarWidth, requestedSidebarWidth, widestSidebar } from './appSidebarWidth.ts';

// Blank text becomes the number 0, which isn't positive and so gives the default. `150` is valid,
// but is raised to the minimum.
test.each([
  ['150', 208],
  ['300.5', 300.5],
  ['9000', 400],
  ['-5', 232],
  ['Infinity', 232],
  ['wide', 232],
  ['  ', 232],
  [undefined, 232],
])('reads the stored width %j as %d', (text, width) => {
  expect(readSidebarWidth(text)).toBe(width);
});

// A window of 700 pixels leaves 700 - 360 = 340 for the sidebar.
test.each([
  { window: 500, wanted: 300, width: 208 },
  { window: 1200, wanted: 406, width: 400 },
  { window: 700, wanted: 399.6, width: 340 },
  { window: 1200, wanted: 280.4, width: 280 },
])(
  'in a window of $window pixels, the sidebar gets $width pixels if the user wants $wanted',
  ({ window, wanted, width }) => {
    expect(requestedSidebarWidth(wanted, widestSidebar(window))).toBe(width);
  },
);
