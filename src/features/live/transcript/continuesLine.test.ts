import { expect, test } from 'vitest';
import { continuesLine } from './continuesLine.ts';

const line = (start_ms?: number, speaker = 'Ann') => ({
  id: `${start_ms}`,
  text: '',
  translations: [],
  start_ms,
  speaker,
});

test.each([
  ['the same person goes on', line(59_999), line(0), true],
  ['a minute has passed', line(60_000), line(0), false],
  ['nobody knows when', line(), line(0), true],
  ['somebody else speaks', line(1000, 'Ben'), line(0), false],
  ['nobody knows who speaks', line(1000, ''), line(0, ''), false],
  ['it is the first line', line(0), undefined, false],
])('when %s', (_, next, previous, continues) => {
  expect(continuesLine(next, previous)).toBe(continues);
});
