/*
 * Checks that closing quotation marks stay with their sentence, and that blank text gives no
 * lines.
 */
import { expect, test } from 'vitest';
import { splitPassage } from './splitPassage.ts';

test.each([
  ['One. Two?! Three', ['One.', 'Two?!', 'Three']],
  ['她说：「好。」然后走了！', ['她说：「好。」', '然后走了！']],
  ['  no marks ', ['no marks']],
  ['...', ['...']],
  ['  ', []],
])('splits "%s" into lines', (text, lines) => {
  expect(splitPassage(text)).toEqual(lines);
});
