/*
 * Checks how quotes are matched to transcript lines, and how evidence becomes anchors that lead to
 * a row.
 */
import { expect, test } from 'vitest';
import { anchorsOfSources, findAnchorIndex, matchQuoteLine } from './transcriptAnchor.ts';

test.each([
  ['that is too short', 'a b c d e', -1],
  ['with other spaces and capitals', 'The  SHIP sails', 1],
  ['with a changed end', 'we meet on Monday, as agreed by everyone', 2],
  ['with Markdown', '- [ ] **Ring** the [harbour](https://harbour.example)', 3],
  ['that is not in the transcript', 'entirely different words', -1],
])('looks for the line of a quote %s', (_case, quote, line) => {
  // The first line contains the short quote, which still gives -1: without spaces, `abcde` has
  // five characters and at least six are needed.
  const lines = [
    'Good morning a b c d e',
    'Then the ship sails at noon',
    'So we meet on Monday.',
    '1. Ring the _harbour_',
  ];
  expect(matchQuoteLine(lines, quote)).toBe(line);
});

test('returns the segments of evidence before its quotes, each only once', () => {
  const locator = { kind: 'transcript' as const, segment_id: 's2', start_ms: 0, duration_ms: 1 };
  const sources = [
    { text: 'The ship sails', speaker: '', locator },
    { text: 'the shipsails', speaker: '', locator },
    { text: 'none', speaker: '' },
  ];
  // Both ship quotes normalize to `theshipsails`, so the first one stays. `none` is too short and
  // has no locator, so it adds nothing.
  expect(anchorsOfSources(sources)).toEqual([
    { kind: 'segment', segment_id: 's2' },
    { kind: 'quote', text: 'The ship sails' },
  ]);
  // Row 0 matches the quote, but the segment in row 1 wins.
  const rows = [{ text: 'The ship sails' }, { segment_id: 's2', text: 'Aye' }];
  expect(findAnchorIndex(rows, anchorsOfSources(sources))).toBe(1);
});
