import { expect, test } from 'vitest';
import { activeSegmentAt } from '#features/moments/playback/activeSegment.ts';
import { followScrollTop, needsFollowScroll } from '#features/moments/playback/followScroll.ts';
import { anchorsOfSources, findAnchorIndex, matchQuoteLine } from './transcriptAnchor.ts';

test.each([
  ['too short to tell', 'a b c d e', -1],
  ['set with other spaces and capitals', 'The  SHIP sails', 1],
  ['of which only the beginning was said', 'we meet on Monday, as agreed by everyone', 2],
  ['that nobody said', 'entirely different words', -1],
])('finds the line of a quote %s', (_case, quote, line) => {
  const lines = ['Good morning a b c d e', 'Then the ship sails at noon', 'So we meet on Monday.'];
  expect(matchQuoteLine(lines, quote)).toBe(line);
});

test('puts the exact places of evidence before its quotes, each once', () => {
  const locator = { kind: 'transcript' as const, segment_id: 's2', start_ms: 0, duration_ms: 1 };
  const sources = [
    { text: 'The ship sails', speaker: '', locator },
    { text: 'the shipsails', speaker: '', locator },
    { text: 'none', speaker: '' },
  ];
  expect(anchorsOfSources(sources)).toEqual([
    { kind: 'segment', segment_id: 's2' },
    { kind: 'quote', text: 'The ship sails' },
  ]);
  const rows = [{ text: 'The ship sails' }, { segment_id: 's2', text: 'Aye' }];
  expect(findAnchorIndex(rows, anchorsOfSources(sources))).toBe(1);
});

test('tells what is heard at a time, also in the silence after it', () => {
  const segments = [
    { segment_id: 'late', start_ms: 9000, text: 'Late' },
    { segment_id: 'early', start_ms: 1000, text: 'Early' },
    { segment_id: 'mute', start_ms: 5000, text: ' ' },
  ];
  const heard = [999, 1000, 8999, 9000, 1e9, NaN].map((time) => activeSegmentAt(segments, time));
  expect(heard).toEqual([undefined, 'early', 'early', 'late', 'late', undefined]);
});

test('scrolls only when what is heard leaves the middle of the view', () => {
  const view = { top: 100, bottom: 1100 };
  const needed = (top: number) => needsFollowScroll({ top, bottom: top + 20 }, view);
  expect([259, 260, 860, 861].map(needed)).toEqual([true, false, false, true]);
  expect(followScrollTop({ scrollTop: 500, top: 100, height: 1000 }, 900)).toBe(1020);
});
