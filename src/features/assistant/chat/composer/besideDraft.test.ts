/*
 * Checks that a prompt about a file goes before the draft without being repeated, and that any
 * other suggestion goes below it.
 */
import { expect, test } from 'vitest';
import { besideDraft } from './besideDraft.ts';

test.each([
  ['About “Plan”: ', '', true, 'About “Plan”: '],
  ['About “Plan”: ', 'is it long?', true, 'About “Plan”: is it long?'],
  ['About “Plan”: ', 'About “Plan”: is it long?', true, 'About “Plan”: is it long?'],
  ['Write to …', 'Ask Agnes', false, 'Ask Agnes\n\nWrite to …'],
])('adds the prompt "%s" to the draft "%s"', (text, written, isAboutFile, both) =>
  expect(besideDraft(text, written, isAboutFile)).toBe(both),
);
