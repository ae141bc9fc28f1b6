/*
 * Checks how node titles of several scripts are broken into lines, using a simple measure instead
 * of a real font.
 */
import { expect, test } from 'vitest';
import { partMaker } from './parts.ts';

test.each([
  ['Ask the mill whether it can deliver', ['Ask the mill whether', 'it can deliver']],
  ['Donaudampfschifffahrtsgesellschaft', ['Donaudampfschifffahr', 'tsgesellschaft']],
  [
    '问一下磨坊，能不能在星期五以前把面粉送过来。',
    ['问一下磨坊，能不能在星期五以前把面粉送过', '来。'],
  ],
  [
    'チームの確認を待ってからデータを送れるサーバー',
    ['チームの確認を待ってからデータを送れる', 'サーバー'],
  ],
])('breaks a title between words, and splits only words that are too long: %s', (title, lines) => {
  // A step has 176 - 20 = 156 units for text, so exactly 20 characters of 7.8 fit on a line.
  const maker = partMaker((text) => [...text].length * 7.8);
  expect(maker.node({ id: 'a', type: 'step', title, sources: [] }).title.lines).toEqual(lines);
});
