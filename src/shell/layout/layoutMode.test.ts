/*
 * Checks which condition wins when several could decide the layout.
 */
import { expect, test } from 'vitest';
import { layoutModeFor } from './layoutMode.ts';

const phone = {
  target: 'browser',
  desktopHost: false,
  wideViewport: false,
  tabletViewport: false,
  miniProgram: false,
};

// The last two rows have a wide viewport, yet give undefined, because the mini program and the
// shell target are tested before any width.
test.each([
  ['mobile', phone],
  ['tablet', { ...phone, tabletViewport: true }],
  ['wide', { ...phone, tabletViewport: true, wideViewport: true }],
  ['wide', { ...phone, desktopHost: true }],
  [undefined, { ...phone, tabletViewport: true, wideViewport: true, miniProgram: true }],
  [undefined, { ...phone, target: 'shell', wideViewport: true }],
])('chooses the layout "%s"', (mode, place) => {
  expect(layoutModeFor(place)).toBe(mode);
});
