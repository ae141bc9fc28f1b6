/*
 * Checks that different spellings of a word meet in one search form, while different words stay
 * apart.
 */
import { expect, test } from 'vitest';
import { normalizeSearchText } from './normalizeSearchText.ts';

test.each([
  ['Reunión', 'reunion'],
  ['l’Œuvre', "l'oeuvre"],
  ['ＡＢＣ', 'abc'],
  ['İstanbul', 'istanbul'],
  ['Łukasz Yılmaz', 'lukasz yilmaz'],
  ['Søren Weiß', 'soren weiss'],
  ['ピザ', 'ピザ'],
  ['회의', '회의'],
  ['Kinder\u00adgar\ufffeten', 'kindergarten'],
  ['2026–2027', '2026-2027'],
])('%j can be found as %j', (text, typed) => {
  expect(normalizeSearchText(text)).toBe(typed);
});

test.each([
  ['ビザ', 'ピザ'],
  ['か', 'が'],
  ['인사', '인상'],
])('%j and %j are different words', (one, other) => {
  // Searches look for substrings, so unequal isn't enough: split into single letters, "인사" would
  // be the beginning of "인상".
  expect(normalizeSearchText(other)).not.toContain(normalizeSearchText(one));
});
