/*
 * Checks the ratio rule: one kana is enough beside 10 Han characters, but not beside 29.
 */
import { expect, test } from 'vitest';
import { isJapanese } from './hanFonts.ts';

test.each([
  ['新製品発売会議の議事録', true],
  ['サーバー', true],
  ['周六去湿地观鸟', false],
  ['这家店叫「森の家」，我们星期六上午十点在门口见面，然后一起去湿地观鸟。', false],
  ['How tides work', false],
])('“%s” is Japanese: %s', (text, expected) => {
  expect(isJapanese(text)).toBe(expected);
});
