/*
 * Checks the filter with a text, a day, both or neither, by counting the matches among the sample
 * records.
 */
import { expect, test } from 'vitest';
import { filterRecords } from './filterRecords.ts';
import { readingSampleRecords } from './readingRecords.ts';

// The third case covers trimming and letter case. It finds one record because the other similar
// title has a space between `UI` and `设计`.
test.each([
  { text: '', day: '', found: 5 },
  { text: '', day: '2026-09-21', found: 4 },
  { text: ' ui设计 ', day: '', found: 1 },
  { text: '外星人', day: '', found: 1 },
  { text: '外星人', day: '2026-09-21', found: 0 },
])('the text “$text” and the day “$day” match $found records', ({ found, ...filter }) => {
  expect(filterRecords(readingSampleRecords, filter)).toHaveLength(found);
});
