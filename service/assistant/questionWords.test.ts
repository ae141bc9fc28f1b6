/*
 * Pins down which words of a question are searched for, and when such a word counts as found in a
 * text.
 */
import { expect, test } from 'vitest';
import { hitsOf, wordsOf } from './questionWords.ts';

// The second "Will" stays as a name, and "TV" because it is the only word.
test.each([
  ['What did Anna promise about the van?', 'anna promise van'],
  ['Qui a parlé des réserves et pourquoi ?', 'reserve'],
  ['What will Will say?', 'will'],
  ['TV?', 'tv'],
  ['Why?', ''],
  ['潮？', '潮'],
  ['¿Quién habló de las mareas con Agnes?', 'marea agne'],
  ['誰が旋盤を運びますか', 'が旋 旋盤 盤を を運 運び びま'],
  ['谁的车床？为什么？', '的车 车床'],
  ['선반은 누가?', '선반 반은'],
])('reduces “%s” to the search words “%s”', (question, words) => {
  expect(wordsOf(question).join(' ')).toBe(words);
});

test('finds a word with another accent or ending, but not inside another word', () => {
  expect(hitsOf(wordsOf('Réserve? Art?'), 'The reserves start')).toBe(1);
});
