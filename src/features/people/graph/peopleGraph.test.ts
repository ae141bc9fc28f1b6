/*
 * Checks the geometry, search and name placement of the people graph without rendering it.
 * `person` makes people who differ in kind and amount of evidence, and `around` turns an angle and
 * a radius into the expected point. The expected numbers follow from the gaps, rings and box sizes
 * in the layout code, so they change with those constants.
 */
import { expect, test } from 'vitest';
import { type GraphPerson, matchesPersonQuery } from './graphPerson.ts';
import { edgeCurve, layoutPeopleGraph } from './layoutPeopleGraph.ts';
import { placeNames } from './placeNames.ts';

let count = 0;
const person = (type: string, evidence: number): GraphPerson => ({
  id: String(count++),
  name: 'Ada',
  alias: '',
  type,
  typeTone: 'work',
  ev: Array.from({ length: evidence }),
});

/**
 * Angles are in degrees and run clockwise from the right, because y grows downwards.
 */
const around = (angle: number, radius: number) => ({
  x: expect.closeTo(50 + radius * Math.cos((angle * Math.PI) / 180), 6),
  y: expect.closeTo(50 + radius * Math.sin((angle * Math.PI) / 180), 6),
});

test('gives each kind of relation a sector, and places people with more evidence closer to the centre', () => {
  const [five, none, three] = [person('A', 5), person('A', 0), person('A', 3)];
  const other = person('B', 2);
  // The two gaps of 18° leave 324°, of which A gets 243° and B 81°. A starts at -81°, so its three
  // people are at -40.5°, 40.5° and 121.5°.
  const { points, sectors } = layoutPeopleGraph([five, none, three, other]);
  expect(points.get(five.id)).toEqual(around(-40.5, 24));
  expect(points.get(three.id)).toEqual(around(40.5, 30));
  expect(points.get(none.id)).toEqual(around(121.5, 42));
  expect(points.get(other.id)).toEqual(around(220.5, 36));
  expect(sectors.map(({ type, count: members }) => [type, members])).toEqual([
    ['A', 3],
    ['B', 1],
  ]);
  // The wedge starts 0.35 of a gap earlier, at -87.3°. It spans 255.6°, more than half a turn, so
  // the large-arc flag is 1.
  expect(sectors[0]!.path).toMatch(/^M50 50L52\.31 1\.05A49 49 0 1 1 /);
});

test('separates seven kinds of relation by smaller gaps', () => {
  const people = [...'ABCDEFG'].map((type) => person(type, 4));
  // With seven kinds, 360° / 21 is less than the usual 18°, so the gap is about 17.1°.
  const { points } = layoutPeopleGraph(people);
  expect(points.get(people[0]!.id)).toEqual(around(-90 + 360 / 14, 24));
});

test('bends an edge away from the centre', () => {
  // 0.28 of the length is only about 9.5, so the minimum bulge of 12 applies.
  const { path, label } = edgeCurve({ x: 50, y: 26 }, { x: 74, y: 50 });
  expect(path).toBe('M50 26Q70.49 29.51 74 50');
  expect(label).toEqual({ x: expect.closeTo(66.24, 2), y: expect.closeTo(33.76, 2) });
});

test.each([
  [' ADA ', true],
  ['lovelace', true],
  ['', true],
  ['grace', false],
])('matches a person with the search text %j: %s', (query, found) => {
  const ada = { ...person('A', 0), alias: 'Countess、Lovelace' };
  expect(matchesPersonQuery(ada, query)).toBe(found);
});

test('shows at most eight names in a crowd, and none that covers a dot or another name', () => {
  const column = Array.from({ length: 10 }, (_, index) => person('A', 20 - index));
  // At a width of 500, the neighbours' dots are 15 pixels away on both sides, so a name of 90
  // pixels fits on neither, despite the most evidence.
  const [hemmedIn, left, right] = [person('A', 30), person('A', 0), person('A', 0)];
  const points = new Map(column.map(({ id }, index) => [id, { x: 80, y: 5 + index * 5 }]));
  points.set(hemmedIn.id, { x: 30, y: 90 });
  points.set(left.id, { x: 27, y: 90 });
  points.set(right.id, { x: 33, y: 90 });
  const names = placeNames([left, right, ...column, hemmedIn], points, 500, () => 90);
  expect(names.map(({ person: { id } }) => id)).toEqual(column.slice(0, 8).map(({ id }) => id));
  // The right side is preferred, and the names just fit there.
  expect(new Set(names.map(({ side }) => side))).toEqual(new Set(['right']));
});

test('shows no names of people without much evidence, even if those of the others don’t fit', () => {
  const crowd = Array.from({ length: 21 }, (_, index) => person('A', 30 - index));
  const last = crowd.at(-1)!;
  // Names beside the centre overlap the box kept free for the user. The last person has room, but
  // is the 21st by evidence, and only 20 are tried.
  const points = new Map(crowd.map(({ id }) => [id, { x: 50, y: 50 }]));
  points.set(last.id, { x: 10, y: 90 });
  expect(placeNames(crowd, points, 500, () => 90)).toEqual([]);
  expect(placeNames(crowd.slice(1), points, 500, () => 90)).toMatchObject([{ person: last }]);
});
