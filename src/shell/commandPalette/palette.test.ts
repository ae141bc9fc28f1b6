/*
 * Checks how palette items are scored, ranked and grouped, and how moments known to the client are
 * combined with those that the service finds. The tests call the plain functions with small items
 * made here, so they need neither a rendered palette nor a service.
 */
import { describe, expect, test } from 'vitest';
import { type Moment, parseMoment } from '#models/moments/moment.ts';
import { create } from '#schema/runtime.ts';
import { MomentMessageSchema } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { t } from '#i18n/texts.ts';
import type { PaletteItem } from './paletteItem.ts';
import { rankPaletteItems } from './rankPaletteItems.ts';
import { scorePaletteItem } from './scorePaletteItem.ts';
import { momentItems } from './workItems.ts';

/**
 * The title mixes several word separators, brackets and a full-width letter, so that one item
 * covers most scoring cases.
 */
const harbour = {
  title: 'Harbour plan (draft) · Ｑ4/late-night',
  subtitle: 'Boats and moorings',
  keywords: ['tide table', 'depth'],
};

// The scores go down by where the query is found. "plan" starts a later word of the title (80),
// "raft)" is inside one (60), "tide" starts a keyword (50), "table" is inside a keyword (40), and
// "moorings" is only in the subtitle (30). "boats depth" takes one word from the subtitle and one
// from a keyword (20), but "boats crane" fails because every word must be found.
test.each([
  ['', 1],
  ['  ', 1],
  ['HARBOUR', 100],
  ['plan', 80],
  ['q4', 80],
  ['ｌａｔｅ', 80],
  ['night', 80],
  ['(draft', 80],
  ['raft)', 60],
  ['.', 0],
  ['tide', 50],
  ['table', 40],
  ['moorings', 30],
  ['boats depth', 20],
  ['boats  harbour', 20],
  ['boats crane', 0],
  ['crane', 0],
])('gives the query %j the score %i', (query, score) => {
  expect(scorePaletteItem(harbour, query)).toBe(score);
});

const item = (id: string, group: PaletteItem['group'], title: string): PaletteItem => ({
  id,
  group,
  title,
  run: () => undefined,
});

test('keeps the order of the groups, and puts the best match first in each group', () => {
  const items = [
    item('page', 'navigation', 'Tides'),
    item('inside', 'threads', 'Betides'),
    item('second', 'threads', 'Tides again'),
    item('first', 'threads', 'Tides'),
    item('other', 'threads', 'Birds'),
  ];
  const idsFor = (...search: [query: string, order?: Parameters<typeof rankPaletteItems>[2]]) =>
    rankPaletteItems(items, ...search).map(({ id }) => id);
  // Both titles that start with "Tides" score 100 and keep their original order. "Betides" scores
  // 60. The page also scores 100, but its group comes after the threads.
  expect(idsFor('tides')).toEqual(['second', 'first', 'inside', 'page']);
  // The limit counts for each group, so one thread and one page remain.
  expect(idsFor('tides', { limit: 1 })).toEqual(['second', 'page']);
  expect(idsFor('tides', { first: 'navigation' })[0]).toBe('page');
  // An empty query gives each item the score 1, so nothing is dropped and only the groups are
  // reordered.
  expect(idsFor('')).toEqual(['inside', 'second', 'first', 'other', 'page']);
});

describe('moments in the results', () => {
  const moment = (id: number, title: string, summary = '') =>
    parseMoment(create(MomentMessageSchema, { id: BigInt(id), title, summary }));
  const shown = (known: Moment[], found: Moment[]) => {
    const { knownItems, foundItems } = momentItems(known, found, 'tide', {
      t,
      go: () => undefined,
    });
    // Ranks the two lists separately, as `useCommandPalette` does.
    return [knownItems, foundItems].map((items) =>
      rankPaletteItems(items, 'tide').map(({ title }) => title),
    );
  };

  test('shows a moment only once if client and service both find it, and also shows a moment found by its transcript', () => {
    const known = [moment(1, 'Tide class'), moment(2, 'Birds')];
    // "Birthday" doesn't contain the query. It remains because `momentItems` adds the query to the
    // keywords of found moments.
    const found = [moment(3, 'Birthday'), moment(1, 'Tide class')];
    expect(shown(known, found)).toEqual([['Tide class'], ['Birthday']]);
  });

  test("newer moments that only mention the query don't hide a moment with that title", () => {
    // Eight mentions alone would fill the default limit of 8. Their summaries score 40 as keywords
    // and "Tide class" scores 100, so sorting before cutting keeps it in first place.
    const mentions = Array.from({ length: 8 }, (_, id) => moment(id + 10, 'Birds', 'The tide'));
    const [known, found] = shown([...mentions, moment(1, 'Tide class')], [moment(2, 'Tide 2025')]);
    expect([known![0], found]).toEqual(['Tide class', ['Tide 2025']]);
  });
});
