/*
 * Checks which spaces a search may ignore: those inside a longer Korean or Japanese word, but not
 * those in English, in two-letter words or between separate texts.
 */
import { expect, test } from 'vitest';
import { hasEveryWord } from './hasEveryWord.ts';

test.each([
  { texts: ['주간 회의'], query: '주간회의', found: true },
  { texts: ['山田\u3000太郎'], query: '山田太郎', found: true },
  { texts: ['이번 주 간단히'], query: '주간', found: false },
  { texts: ['山田', '太郎'], query: '山田太郎', found: false },
  { texts: ['The end'], query: 'theend', found: false },
  { texts: ['The end', undefined, 'of March'], query: 'march the', found: true },
])('whether “$query” is found in $texts: $found', ({ texts, query, found }) => {
  expect(hasEveryWord(texts, query)).toBe(found);
});
