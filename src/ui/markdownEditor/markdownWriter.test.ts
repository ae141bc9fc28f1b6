/*
 * Checks that Markdown survives being read into editor nodes and written again, and that marks
 * Markdown can't express exactly still give sensible text. The first test goes through both the
 * reader and the writer. The others build paragraphs from JSON, because their marks begin or end
 * inside a word or cover only spaces.
 */
import { getSchema } from '@tiptap/core';
import { expect, test } from 'vitest';
import { readDocument } from './documentReader.ts';
import { editorExtensions, type InlineMode } from './editorExtensions.ts';
import { writeMarkdown } from './markdownWriter.ts';

const schemas = {
  blocks: getSchema(editorExtensions()),
  item: getSchema(editorExtensions('item')),
};

const rewritten = (markdown: string, inline?: InlineMode) => {
  // writeMarkdown reads its own result back with the schema of these nodes, so the schema must fit
  // the inline mode.
  const schema = inline === 'item' ? schemas.item : schemas.blocks;
  return writeMarkdown(schema.nodeFromJSON(readDocument(markdown, inline)).children, inline);
};

const picture = '![a tree](data:image/gif;base64,R0lGODlhAQABAAAAACw=)';

// Escapes stay only where they are needed: without its backslash, "1\. May" would be read as a
// list. In the row with "three", the plain item and the task "two" share one list, while the next
// task list stays separate and gets "*" as its bullet.
test.each<[InlineMode | undefined, string]>([
  [undefined, 'R&D wants 5 * 3 < 20, snake_case [1] and more: at 9:30 by a.b'],
  [undefined, 'a \\*b\\* \\[c](d) \\&lt; \\<b>'],
  [undefined, '# One\n\nTwo **three** [four](https://five.example)\n\n- [ ] six\n- [x] seven'],
  [undefined, '> quote\n\n```js\na && b < c\n```\n\n---\n\n1. one\n2. two\n   - three'],
  [undefined, `first line\nsecond ${picture}\n\n| a | b |\n| - | - |\n| 1<br>2 | 3 |`],
  [undefined, '**重要：**内容，他说**“好。”**然后走'],
  [undefined, 'if c>d\n\n\\[Anna]: hello \u{f0026}'],
  [undefined, '1. one\n   ```js\n   two\n     three\n   ```\n2. four'],
  [undefined, '- ```\n  code\n  ```\n- one\n\n  ```\n  two\n  ```'],
  [undefined, '1\\. May  \n\\- one  \n\\# two\n\n\\---'],
  [undefined, '3. [x] one\n4. [ ] two\n5. three'],
  [undefined, '- one\n- [ ] two\n\n* [ ] three'],
  [undefined, 'Said[^1] at https://a.example, to b@c.example\n\n[^1]: In *May*.\n\n    Or June.'],
  [undefined, '[a\\]b](<https://a.example/b c(d>)'],
  [undefined, '````\n```\n````'],
  [undefined, 'one\n\n<br>\n\n- two\n\n  <br>'],
  [undefined, 'one\ntwo\n==='],
  ['item', '24. May **we** `begin` ~~now~~?\n\n# No heading\n- a\nb <i>c</i>'],
  ['item', '#1 + 2 = 3'],
])('reads and writes a text (%s) without changing it: %s', (inline, markdown) =>
  expect(rewritten(markdown, inline)).toBe(markdown),
);

// Only the middle part is italic. With "two thr" before "ee, four", the italics are extended to
// the end of "three", and the comma stays outside.
test.each([
  ['W', 'e agreed on i', 't', '*We agreed on it*'],
  ['one ', 'two thr', 'ee, four', 'one *two three*, four'],
  ['W', 'ork', ' on', '*Work* on'],
])('writes italics around whole words: %s|%s|%s', (before, words, after, expected) => {
  const marks = [{ type: 'italic' }];
  const content = [{ text: before }, { text: words, marks }, { text: after }]
    .filter(({ text }) => text)
    .map((each) => ({ type: 'text', ...each }));
  const paragraph = schemas.blocks.nodeFromJSON({ type: 'paragraph', content });
  expect(writeMarkdown([paragraph])).toBe(expected);
});

// The marks cover no word, so no asterisks are written, just the two spaces.
test('writes spaces that are formatted differently only once', () => {
  const bold = { type: 'bold' };
  const content = [
    { type: 'text', text: 'a' },
    { type: 'text', text: ' ', marks: [bold] },
    { type: 'text', text: ' ', marks: [bold, { type: 'italic' }] },
    { type: 'text', text: 'b' },
  ];
  const paragraph = schemas.blocks.nodeFromJSON({ type: 'paragraph', content });
  expect(writeMarkdown([paragraph])).toBe('a  b');
});
