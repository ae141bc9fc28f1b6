import { expect, test } from 'vitest';
import { wholeAddress } from './wholeAddress.ts';

test.each([
  [' example.com/@maud ', 'https://example.com/@maud'],
  ['http://example.com', 'http://example.com'],
  ['/meetings/harbour-day', '/meetings/harbour-day'],
  ['maud@example.com', 'maud@example.com'],
  ['mailto:maud@example.com', 'mailto:maud@example.com'],
  [' ', ''],
])('turns “%s” into “%s”', (typed, whole) => {
  expect(wholeAddress(typed)).toBe(whole);
});
