import { expect, test } from 'vitest';
import { headingId, headingsOf } from './headings.ts';

test.each([
  ['Type & space ', 's-type-space'],
  ['颜色，与 Themes！', 's-颜色-与-themes'],
  ['(Élan) 2', 's-élan-2'],
])('the id of %j', (text, id) => expect(headingId(text)).toBe(id));

test('only main headings are listed, in order, also when they are called the same', () => {
  expect(headingsOf('# Guide\n## One\n### Two\ntext ## no\n## One ')).toEqual([
    { id: 's-one', label: 'One' },
    { id: 's-one', label: 'One' },
  ]);
});
