/*
 * Checks that a refused text doesn't keep the other texts of a section from being saved.
 */
import { expect, test, vi } from 'vitest';
import type { SaveValue } from '#ui/saving/autosave.ts';
import { saveStorableTexts } from './saveStorableTexts.ts';

const write = (...texts: string[]) =>
  JSON.stringify(texts.map((text, index) => ({ path: [index], limit: 5, text })));

test('saves valid texts, and keeps the last saved version of an invalid text', async () => {
  const send = vi.fn<SaveValue>().mockResolvedValue('saved');
  const save = saveStorableTexts(send);
  expect(await save(write('one', 'two'))).toBe('saved');
  expect(await save(write('', 'three'))).toBe('refused');
  expect(await save(write('too long', 'three'))).toBe('refused');
  // The third save sends nothing: "too long" falls back to "one", which gives the value that was
  // saved last.
  expect(send.mock.calls).toEqual([[write('one', 'two')], [write('one', 'three')]]);
  expect(await save(write('four', 'three'))).toBe('saved');
});
