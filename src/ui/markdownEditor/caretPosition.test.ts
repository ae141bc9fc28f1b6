/*
 * Checks how a place in rendered text, given without white space, maps to a ProseMirror position.
 * One small document serves all cases, and its repeated, empty and short paragraphs each trigger a
 * different rule of the search.
 */
import { getSchema } from '@tiptap/core';
import { StarterKit } from '@tiptap/starter-kit';
import { expect, test } from 'vitest';
import { caretPosition } from './caretPosition.ts';

/**
 * ProseMirror doesn't allow empty text nodes, so an empty text becomes a paragraph without
 * content.
 */
const paragraph = (text: string) => ({
  type: 'paragraph',
  content: text ? [{ type: 'text', text }] : [],
});
const document = getSchema([StarterKit]).nodeFromJSON({
  type: 'doc',
  content: ['same text', '', 'same text', 'one two three four', 'abc'].map(paragraph),
});

/** Returns the text with a "|" at the position of the caret. */
function withCaret(position?: number): string | undefined {
  // Keeps "not found" apart from a caret at the start of a block.
  if (position === undefined) return undefined;
  const { parent, parentOffset } = document.resolve(position);
  const { textContent: text } = parent;
  return `${text.slice(0, parentOffset)}|${text.slice(parentOffset)}`;
}

// With offset 6 the caret stops right behind "two", and `exactOffset` 8 moves it past the space.
// In "so:onetwothreefour" the paragraph begins at 3, so offset 6 leaves 3 characters and offset 1
// is clamped to 0. "bc" is too short to be searched for inside "abc".
test.each([
  [{ text: 'onetwothreefour', occurrence: 0, offset: 6 }, 'one two| three four'],
  [{ text: 'onetwothreefour', occurrence: 0, offset: 6, exactOffset: 8 }, 'one two |three four'],
  [{ text: 'onetwothreefour', occurrence: 0, offset: 0 }, '|one two three four'],
  [{ text: 'abc', occurrence: 0, offset: 9 }, 'abc|'],
  [{ text: 'twothree', occurrence: 0, offset: 3 }, 'one two| three four'],
  [{ text: 'so:onetwothreefour', occurrence: 0, offset: 1 }, '|one two three four'],
  [{ text: 'so:onetwothreefour', occurrence: 0, offset: 6 }, 'one| two three four'],
  [{ text: 'bc', occurrence: 0, offset: 1 }, undefined],
  [{ text: '', occurrence: 0, offset: 0 }, undefined],
])('finds the clicked place %o: %s', (target, found) =>
  expect(withCaret(caretPosition(document, target))).toBe(found),
);

test('finds the clicked one of several equal texts, or the last one if there are fewer', () => {
  const positions = [0, 1, 2].map((occurrence) =>
    caretPosition(document, { text: 'sametext', occurrence, offset: 4 }),
  );
  // The first paragraph's text starts at 1, so 1 + 4 = 5. It takes up 11 positions and the empty
  // one 2, so the third paragraph's text starts at 14, and 14 + 4 = 18.
  expect(positions).toEqual([5, 18, 18]);
});
