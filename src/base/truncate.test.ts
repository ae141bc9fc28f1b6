/*
 * Checks `cutWords` at eight characters, with spaced scripts losing a partial word and Japanese
 * cut anywhere.
 */
import { expect, test } from 'vitest';
import { cutWords } from './truncate.ts';

test.each([
  ['The tide turns', 'The tide'],
  ['明日 十時から会議', '明日 十時から会'],
  ['木曜 東京カレーの会', '木曜 東京カレー'],
  ['10 h : la réunion', '10 h'],
  ['주간 회의 인상안', '주간 회의'],
])('cuts %j to %j', (text, cut) => {
  expect(cutWords(text, 8)).toBe(cut);
});
