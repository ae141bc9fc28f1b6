/*
 * Checks how one person's change to a text is put into the version that another has stored. The
 * paragraph cases share one opened text, the list cases bring their own, and the last test covers
 * blank lines and indentation.
 */
import { expect, test } from 'vitest';
import { mergeParagraphs } from './mergeParagraphs.ts';

const before = 'a\n\nb\n\nc';

// A change reaches from the first to the last part that differs. With `a1` and `c1` it covers `b`
// too, so the other person's `b2` is a conflict.
test.each([
  ['different paragraphs', 'a1\n\nb\n\nc', 'a\n\nb\n\nc2', 'a1\n\nb\n\nc2'],
  [
    'a paragraph below new ones',
    'a\n\nb\n\nc1',
    'new\n\nnew\n\na\n\nb\n\nc',
    'new\n\nnew\n\na\n\nb\n\nc1',
  ],
  ['a paragraph below a deleted one', 'a\n\nb\n\nc1', 'b\n\nc', 'b\n\nc1'],
  ['the end', `${before}\n\nmine`, `${before}\n\ntheirs`, `${before}\n\ntheirs\n\nmine`],
  [
    'the last paragraph, and add another',
    'a\n\nb\n\nc1',
    `${before}\n\ntheirs`,
    'a\n\nb\n\nc1\n\ntheirs',
  ],
  ['the same paragraph', 'a\n\nb1\n\nc', 'a\n\nb2\n\nc', undefined],
  ['a paragraph that the other deletes', 'a\n\nb1\n\nc', 'a\n\nc', undefined],
  ['paragraphs around one of the other', 'a1\n\nb\n\nc1', 'a\n\nb2\n\nc', undefined],
])('two people change %s', (_, mine, theirs, both) =>
  expect(mergeParagraphs(before, mine, theirs)).toBe(both),
);

// The empty item at the end isn't counted as a part, so both add at the same place, and the new
// item goes above the other one.
test.each([
  [
    'fill the same empty item',
    '- a\n-',
    '- a\n- mine',
    '- a\n- theirs\n-',
    '- a\n- mine\n- theirs',
  ],
  ['add an item and a paragraph', '- a', '- a\n- mine', '- a\n\ntheirs', '- a\n- mine\n\ntheirs'],
  ['change an item and those below it', '- a\n- b', '- a\n- b1', '- a\n- b\n  - c', undefined],
])('two people %s', (_, opened, mine, theirs, both) =>
  expect(mergeParagraphs(opened, mine, theirs)).toBe(both),
);

test('keeps empty lines and spaces as they are, such as those in a block of code', () => {
  const code = '    one\n\n\n\n    two';
  expect(mergeParagraphs(`${code}\n\nend\n`, `${code}\n\nend`, `${code}\n\nend\n\nnew`)).toBe(
    `${code}\n\nend\n\nnew`,
  );
});
