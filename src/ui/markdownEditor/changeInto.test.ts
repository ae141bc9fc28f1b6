/*
 * Checks that turning one document into another gives exactly the new content and leaves the caret
 * in its word. Both Markdown texts are read with the editor's own schema, the change is applied to
 * a state with a caret, and the text before the caret is compared.
 */
import { getSchema } from '@tiptap/core';
import { EditorState, TextSelection } from '@tiptap/pm/state';
import { expect, test } from 'vitest';
import { changeInto } from './changeInto.ts';
import { readDocument } from './documentReader.ts';
import { editorExtensions } from './editorExtensions.ts';

const schema = getSchema(editorExtensions());
const documentOf = (text: string) => schema.nodeFromJSON(readDocument(text));

/** Puts the caret behind the "^" of a text, and shows where it is once the other text stands there. */
function follow(text: string, next: string): string {
  const doc = documentOf(text.replace('^', ''));
  let caret = 0;
  // The marked text is read a second time only to find the caret. Everything before the "^" is the
  // same in both documents, so its position also fits the one without it.
  documentOf(text).descendants((node, position) => {
    const place = node.text?.indexOf('^') ?? -1;
    if (place >= 0) caret = position + place;
  });
  const state = EditorState.create({ doc, selection: TextSelection.create(doc, caret) });
  const after = state.apply(changeInto(documentOf(next), state.tr));
  // Without this check, a change that leaves out some of the new text could still pass.
  expect(after.doc.toJSON()).toEqual(documentOf(next).toJSON());
  const { $head } = after.selection;
  // Only the caret's own block counts, so blocks added above don't alter the result.
  return $head.parent.textBetween(0, $head.parentOffset);
}

// In "one two three", the caret is at 7 and the replaced word begins at 9, so the caret doesn't
// move.
test.each([
  ['above and below', 'one\n\ntw^o\n\nthree', 'zero\n\none\n\ntwo\n\n3\n\nfour', 'tw'],
  ['in the same list', '- one\n- tw^o\n- three', '- zero\n- one\n- two\n- 3', 'tw'],
  ['in the same words', 'one tw^o three', 'one two 3', 'one tw'],
  [
    'in a table',
    '| a | b^c |\n| - | - |\n| d | e |',
    '| A | bc |\n| - | - |\n| d | e |\n| f | g |',
    'b',
  ],
  [
    'in the list that ends',
    '- one\n  - t^wo\n\nend',
    'new\n\n- one\n  - two\n  - three\n\nend',
    't',
  ],
])('the caret stays in its word when others write %s', (_, text, next, before) => {
  expect(follow(text, next)).toBe(before);
});
