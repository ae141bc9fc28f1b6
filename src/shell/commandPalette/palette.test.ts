import { expect, test } from 'vitest';
import { parseMoment } from '#models/moments/moment.ts';
import { create } from '#schema/runtime.ts';
import { MomentMessageSchema } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { t } from '#i18n/texts.ts';
import type { PaletteItem } from './paletteItem.ts';
import { rankPaletteItems } from './rankPaletteItems.ts';
import { scorePaletteItem } from './scorePaletteItem.ts';
import { momentItems } from './workItems.ts';

const harbour = {
  title: 'Harbour plan (draft) · Ｑ4/late-night',
  subtitle: 'Boats and moorings',
  keywords: ['tide table', 'depth'],
};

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
])('%j scores %i', (query, score) => {
  expect(scorePaletteItem(harbour, query)).toBe(score);
});

const item = (id: string, group: PaletteItem['group'], title: string): PaletteItem => ({
  id,
  group,
  title,
  run: () => undefined,
});

test('groups keep their order, and within a group the best comes first', () => {
  const items = [
    item('page', 'navigation', 'Tides'),
    item('inside', 'threads', 'Betides'),
    item('second', 'threads', 'Tides again'),
    item('first', 'threads', 'Tides'),
    item('other', 'threads', 'Birds'),
  ];
  const idsFor = (...search: [query: string, order?: Parameters<typeof rankPaletteItems>[2]]) =>
    rankPaletteItems(items, ...search).map(({ id }) => id);
  expect(idsFor('tides')).toEqual(['second', 'first', 'inside', 'page']);
  expect(idsFor('tides', { limit: 1 })).toEqual(['second', 'page']);
  expect(idsFor('tides', { first: 'navigation' })[0]).toBe('page');
  expect(idsFor('')).toEqual(['inside', 'second', 'first', 'other', 'page']);
});

test('a moment that is known and found shows once, and one found by its transcript shows too', () => {
  const moment = (id: number, title: string) =>
    parseMoment(create(MomentMessageSchema, { id: BigInt(id), title }));
  const known = [moment(1, 'Tide class'), moment(2, 'Birds')];
  const found = [moment(3, 'Birthday'), moment(1, 'Tide class')];
  const { knownItems, foundItems } = momentItems(known, found, 'tide', { t, go: () => undefined });
  const titles = [knownItems, foundItems].map((items) =>
    rankPaletteItems(items, 'tide').map(({ title }) => title),
  );
  expect(titles).toEqual([['Tide class'], ['Birthday']]);
});
