/*
 * Checks when a line may leave out its speaker's name, with one row for each rule.
 */
import { expect, test } from 'vitest';
import { continuesLine } from './continuesLine.ts';

const line = (start_ms?: number, speaker = 'Ann') => ({
  id: `${start_ms}`,
  text: '',
  translations: [],
  start_ms,
  speaker,
});

// The first two rows pin the limit: 59,999 ms after the previous start still continues, exactly
// 60,000 doesn't.
test.each([
  ['the same speaker continues', line(59_999), line(0), true],
  ['a minute has passed', line(60_000), line(0), false],
  ['a time is missing', line(), line(0), true],
  ['another speaker begins', line(1000, 'Ben'), line(0), false],
  ['the speaker is unknown', line(1000, ''), line(0, ''), false],
  ['there is no previous line', line(0), undefined, false],
])('decides whether a line needs no speaker name: %s', (_, next, previous, continues) => {
  expect(continuesLine(next, previous)).toBe(continues);
});
