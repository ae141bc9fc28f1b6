/*
 * Checks how titles become file names, and how the content of a text file is trimmed or refused.
 */
import { expect, test } from 'vitest';
import { markdownTextFile, sanitizeFileName } from './textDocument.ts';

// "𠮷" takes two UTF-16 units, so sixty of them show that the limit counts code points.
test.each([
  ['/?.', 'text-record'],
  ['Plan: tea / cake...', 'Plan tea cake'],
  ['a\tb\nc\u007f', 'a b c'],
  ['𠮷'.repeat(70), '𠮷'.repeat(60)],
  [`${'x'.repeat(59)} y`, `${'x'.repeat(59)} `],
])('turns the title %j into the file name %j', (title, name) => {
  expect(sanitizeFileName(title)).toBe(name);
});

test('ends a text file with one line break, and refuses an empty text', async () => {
  const file = markdownTextFile('Tea', '\n\n # Tea \n\n');
  expect([file.name, file.type, await file.text()]).toEqual(['Tea.md', 'text/markdown', '# Tea\n']);
  expect(() => markdownTextFile('Tea', ' \n')).toThrow('Text document content cannot be empty');
});
