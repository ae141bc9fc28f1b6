/*
 * Checks the wrapping against a fake context in which a text is as wide as its number of code
 * points, so limits can be counted by hand.
 */
import { expect, test } from 'vitest';
import { wrapCanvasText } from './wrapCanvasText.ts';

/** Measures each character as one unit wide. */
const context = { measureText: (text: string) => ({ width: [...text].length }) as TextMetrics };

// The family emoji has five code points, three people and two joiners. A width of 6 therefore fits
// one but not two, and it must not be split.
test.each([
  ['exactly  on two lines', 11, 2, ['exactly on', 'two lines']],
  ['让每次对话都有收获', 4, 3, ['让每次对', '话都有收', '获']],
  ['让每次对话都有收获', 4, 2, ['让每次对', '话都有…']],
  ['주간 회의 인상안', 7, 2, ['주간 회의', '인상안']],
  ['a word unbreakable', 6, 4, ['a word', 'unbrea', 'kable']],
  ['😀😀😀', 2, 1, ['😀…']],
  ['👨‍👩‍👧👨‍👩‍👧', 6, 2, ['👨‍👩‍👧', '👨‍👩‍👧']],
  ['ประจำปีที่', 7, 2, ['ประจำปี', 'ที่']],
  ['彼は「潮」と言う', 3, 3, ['彼は', '「潮」', 'と言う']],
  ['PDF（上海）', 4, 2, ['PDF', '（上海）']],
  [' ', 4, 1, []],
])('wraps %j into lines of width %d, at most %d', (text, width, mostLines, lines) => {
  expect(wrapCanvasText(context, text, width, mostLines)).toEqual(lines);
});
