import { expect, test } from 'vitest';
import { markdownTextFile, sanitizeFileName } from './textDocument.ts';

test.each([
  ['/?.', 'text-record'],
  ['Plan: tea / cake...', 'Plan tea cake'],
  ['a\tb\nc\u007f', 'a b c'],
  ['𠮷'.repeat(70), '𠮷'.repeat(60)],
  [`${'x'.repeat(59)} y`, `${'x'.repeat(59)} `],
])('%j names the file %j', (title, name) => {
  expect(sanitizeFileName(title)).toBe(name);
});

test('a text file ends with one line end, and is never empty', async () => {
  const file = markdownTextFile('Tea', '\n\n # Tea \n\n');
  expect([file.name, file.type, await file.text()]).toEqual(['Tea.md', 'text/markdown', '# Tea\n']);
  expect(() => markdownTextFile('Tea', ' \n')).toThrow('Text document content cannot be empty');
});
