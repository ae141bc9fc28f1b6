/*
 * Checks the index arithmetic that chooses the rendered lines, with windows of 240 lines and steps
 * of 120.
 */
import { expect, test } from 'vitest';
import {
  centredWindowStart,
  liveTranscriptWindow,
  nextWindowStart,
  previousWindowStart,
} from './transcriptWindow.ts';

// Of 250 lines, the last full window begins at 10, so a requested start of 125 is pulled back to
// it.
test.each([
  [1000, undefined, { start: 760, end: 1000 }],
  [1000, 640, { start: 640, end: 880 }],
  [100, undefined, { start: 0, end: 100 }],
  [250, 125, { start: 10, end: 250 }],
  [0, undefined, { start: 0, end: 0 }],
])(
  'shows a part of %i lines, beginning at line %s if the user reads earlier ones',
  (count, start, shown) => {
    expect(liveTranscriptWindow(count, start)).toEqual(shown);
  },
);

test('moves through a long transcript by half a window, and ends at the newest lines', () => {
  expect(previousWindowStart(760)).toBe(640);
  expect(previousWindowStart(100)).toBe(0);
  expect(nextWindowStart(1000, 520)).toBe(640);
  // The newest window begins at 760, and 640 + 120 already reaches it.
  expect(nextWindowStart(1000, 640)).toBeUndefined();
  expect(centredWindowStart(1000, 500)).toBe(380);
  expect(centredWindowStart(250, 5)).toBe(0);
});
