/*
 * Checks `patchDocument` with edits by others around a caret that is written as "^", with a space
 * typed at the end, and with pairs of generated documents. Texts become documents through the
 * reader, and most results are compared after being written back as Markdown, so that the caret
 * can be compared as a character too.
 */
import { getSchema } from '@tiptap/core';
import { EditorState, Selection, TextSelection } from '@tiptap/pm/state';
import { expect, test } from 'vitest';
import { patchDocument } from './patchDocument.ts';
import { readDocument } from './documentReader.ts';
import { editorExtensions } from './editorExtensions.ts';
import { writeMarkdown } from './markdownWriter.ts';

const schema = getSchema(editorExtensions());
const documentOf = (text: string) => schema.nodeFromJSON(readDocument(text));

/**
 * Opens a text with the caret at its "^", and replaces the text with `next`. Returns the result with a "^" at the new
 * position of the caret.
 */
function follow(text: string, next: string): string {
  const marked = documentOf(text);
  let caret = 0;
  // The position of a text node is that of its first character, so adding the index of "^" gives
  // the caret. Other nodes have no `text` and count as -1.
  marked.descendants((node, position) => {
    const place = node.text?.indexOf('^') ?? -1;
    if (place >= 0) caret = position + place;
  });
  // The mark is deleted before patching, because it would otherwise count as a difference.
  // Applying the selection gives a new state, whose `tr` begins without steps.
  const state = EditorState.create({ doc: marked });
  const written = state.apply(state.tr.delete(caret, caret + 1));
  const { tr } = written.apply(written.tr.setSelection(TextSelection.create(written.doc, caret)));
  const { doc, selection } = patchDocument(tr, documentOf(next.replace('^', '')));
  expect(writeMarkdown(doc.children)).toBe(
    writeMarkdown(documentOf(next.replace('^', '')).children),
  );
  // `patchDocument` changes and returns the same transaction, so `selection.head` is already
  // mapped to the new document, and "^" can be inserted there.
  return writeMarkdown(tr.insertText('^', selection.head).doc.children);
}

test.each([
  ['above and below', 'one\n\ntw^o\n\nthree', 'zero\n\none\n\ntw^o\n\n3\n\nfour'],
  ['in the same list', '- one\n- tw^o\n- three', '- zero\n- one\n- tw^o\n- 3'],
  ['in the same words', 'one tw^o three', 'one tw^o 3'],
  [
    'in the same table',
    '| a | b^c |\n| - | - |\n| d | e |',
    '| A | b^c |\n| - | - |\n| d | e |\n| f | g |',
  ],
  [
    'in a new row that shares a cell with the others',
    '| a | b |\n| - | - |\n| one | yes |\n| tw^o | yes |',
    '| a | b |\n| - | - |\n| one | yes |\n| tw^o | yes |\n| three | yes |',
  ],
  ['above a list and in it', '- one\n  - t^wo\n\nend', 'new\n\n- one\n  - t^wo\n  - three\n\nend'],
  ['below it what stood above', 'one\n\ntw^o\n\nthree', 'tw^o\n\nthree\n\none'],
  ['below it the paragraph above', 'one\n\ntw^o\n\nthree', 'tw^o\n\none\n\nthree'],
  ['above it all that stood below', '- tw^o\n- three\n- four', '- three\n- four\n- tw^o'],
  ['less above the second of two equal lines', 'yes\n\nno\n\nye^s', 'no\n\nye^s'],
  ['above and behind it', 'one tw^o\n\nend', 'new\n\none tw^o three\n\nend'],
  ['above a line that is still empty', 'one\n\n^', 'one\n\ntwo\n\n^'],
  ['in a list with an item that is still empty', '- one\n- ^', '- zero\n- one\n- ^'],
])('keeps the caret in place when other users write %s', (_, text, next) => {
  // One comparison covers both text and caret, but `next` must be spelled exactly as the writer
  // does it.
  expect(follow(text, next)).toBe(next);
});

test('keeps a space that was typed last', () => {
  const state = EditorState.create({ doc: documentOf('one') });
  // Position 4 is the end of "one": 1 for entering the paragraph, plus 3 letters.
  const { tr } = state.apply(state.tr.insertText(' ', 4));
  expect(patchDocument(tr, documentOf('one\n\ntwo')).doc.firstChild!.textContent).toBe('one ');
});

test('always results in the new text', () => {
  const parts = [
    'a',
    'b',
    '- a\n- b',
    '- b\n- c\n  - a',
    '1. a',
    '> a\n>\n> b',
    '## c',
    '```\na\n```',
  ];
  // A fixed start value gives the same documents in each run, so a failure can be repeated. The
  // products stay far below the limit of exact integers.
  let chance = 7;
  const pick = () => parts[(chance = (chance * 48_271) % 2_147_483_647) % parts.length]!;
  // Joins 1 to 5 blocks. The first call has 7 % 5 = 2, so it takes 3 blocks, beginning with 337897
  // % 8 = 1, which is "b".
  const write = () => Array.from({ length: 1 + (chance % 5) }, pick).join('\n\n');
  for (let round = 0; round < 500; round += 1) {
    const [doc, next] = [documentOf(write()), documentOf(write())];
    const state = EditorState.create({ doc });
    // The remainder can fall between blocks, where no caret can stand, so `Selection.near` looks
    // for the closest valid place.
    const { tr } = state.apply(
      state.tr.setSelection(Selection.near(doc.resolve(chance % doc.content.size))),
    );
    expect(writeMarkdown(patchDocument(tr, next).doc.children)).toBe(writeMarkdown(next.children));
  }
});
