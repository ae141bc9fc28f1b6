/*
 * Tests the merging of hotword lists by phrase.
 */
import { expect, test } from 'vitest';
import { mergeHotwordsByPhrase } from './hotwordPhrases.ts';

const hotword = (hotword_id: string, phrase: string) => ({ hotword_id, phrase, etag: '' });

test('puts a hotword in the place of an older one with the same phrase, ignoring case and spaces', () => {
  // The capital M is a full-width letter and a space follows the phrase, yet it has to match "mill
  // lane".
  const current = [hotword('1', 'Ｍill Lane '), hotword('2', 'owl')];
  const added = [hotword('3', 'tide'), hotword('4', 'mill lane'), hotword('5', 'TIDE')];
  const merged = mergeHotwordsByPhrase(current, added);
  expect(merged.map(({ hotword_id }) => hotword_id)).toEqual(['4', '2', '5']);
});
