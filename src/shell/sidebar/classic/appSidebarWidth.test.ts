import { expect, test } from 'vitest';
import { readSidebarWidth, requestedSidebarWidth, widestSidebar } from './appSidebarWidth.ts';

test.each([
  ['150', 208],
  ['300.5', 300.5],
  ['9000', 400],
  ['-5', 232],
  ['Infinity', 232],
  ['wide', 232],
  ['  ', 232],
  [undefined, 232],
])('a kept width of %j is read as %d', (text, width) => {
  expect(readSidebarWidth(text)).toBe(width);
});

test.each([
  { window: 500, wanted: 300, width: 208 },
  { window: 1200, wanted: 406, width: 400 },
  { window: 700, wanted: 399.6, width: 340 },
  { window: 1200, wanted: 280.4, width: 280 },
])('a window of $window gives $width for $wanted', ({ window, wanted, width }) => {
  expect(requestedSidebarWidth(wanted, widestSidebar(window))).toBe(width);
});
