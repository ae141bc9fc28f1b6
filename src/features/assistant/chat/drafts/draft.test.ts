/*
 * Checks that `withoutQuestion` takes out a question that forms a whole paragraph, but not one
 * ending a longer paragraph.
 */
import { expect, test } from 'vitest';
import { withoutQuestion } from './draft.ts';

test.each([
  ['Birch? ', ''],
  ['Birch?\n\nAnd ', 'And '],
  ['Oak?\n\nBirch?\n\nAnd', 'Oak?\n\nAnd'],
  ['Oak or Birch? ', 'Oak or Birch? '],
])('removes a question from %j', (text, rest) => {
  expect(withoutQuestion(text, 'Birch?')).toBe(rest);
});
