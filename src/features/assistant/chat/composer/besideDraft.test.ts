import { expect, test } from 'vitest';
import { besideDraft } from './besideDraft.ts';

test.each([
  ['About “Plan”: ', '', true, 'About “Plan”: '],
  ['About “Plan”: ', 'is it long?', true, 'About “Plan”: is it long?'],
  ['About “Plan”: ', 'About “Plan”: is it long?', true, 'About “Plan”: is it long?'],
  ['Write to …', 'Ask Agnes', false, 'Ask Agnes\n\nWrite to …'],
])('"%s" leaves "%s" in its place', (text, written, isAboutFile, both) =>
  expect(besideDraft(text, written, isAboutFile)).toBe(both),
);
