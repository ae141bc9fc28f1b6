/*
 * Checks the ids made from headings and which lines of a Markdown text count as headings.
 */
import { expect, test } from 'vitest';
import { headingId, headingsOf } from './headings.ts';

test.each([
  ['Type & space ', 's-type-space'],
  ['颜色，与 Themes！', 's-颜色-与-themes'],
  ['(Élan) 2', 's-élan-2'],
])('creates an id from the heading %j', (text, id) => expect(headingId(text)).toBe(id));

test('lists only the main headings, and keeps duplicates', () => {
  // Deeper headings and marks in the middle of a line are skipped. Equal headings get equal ids,
  // so a list can't use the id as a unique key.
  expect(headingsOf('# Guide\n## One\n### Two\ntext ## no\n## One ')).toEqual([
    { id: 's-one', label: 'One' },
    { id: 's-one', label: 'One' },
  ]);
});
