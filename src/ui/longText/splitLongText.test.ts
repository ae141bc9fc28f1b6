/*
 * Checks where `splitLongText` ends a piece for different texts and limits.
 */
import { expect, test } from 'vitest';
import { splitLongText } from './splitLongText.ts';

// In the last case the emoji takes up the indexes 99 and 100, so a cut at 100 would halve it.
test.each([
  ['after the last sentence near the limit', `${'a'.repeat(90)}. ${'b'.repeat(30)}`, 92],
  ['at the limit if there is no sentence', 'a'.repeat(150), 100],
  ['but not inside a character', `${'a'.repeat(99)}😀${'b'.repeat(50)}`, 99],
])('splits a long text %s', (_place, text, first) => {
  const pieces = splitLongText(text, 100);
  expect(pieces[0]).toHaveLength(first);
  expect(pieces.join('')).toBe(text);
});

test('splits a text with many paragraphs between two paragraphs', () => {
  // Has 6002 characters, so three paragraphs (18,006) fit into the limit of 20,000 and four don't.
  const paragraph = `${'a. '.repeat(2000)}\n\n`;
  expect(splitLongText(paragraph.repeat(4), 20_000)).toEqual([paragraph.repeat(3), paragraph]);
});

test("doesn't search far back for a better place to split", () => {
  const [first] = splitLongText(`One. ${'a'.repeat(2500)}`);
  expect(first).toHaveLength(2000);
});
