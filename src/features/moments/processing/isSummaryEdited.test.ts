/*
 * Checks that isSummaryEdited finds a change in the main document or in one of the documents
 * beside it, and that a missing document counts as unedited.
 */
import { expect, test } from 'vitest';
import { isSummaryEdited } from './isSummaryEdited.ts';

const generated = { sections: [{ kind: 'todo', tasks: [{ status: 'pending' }] }] };
const edited = { sections: [{ origin: 'user_edited' }] };
/**
 * No section has an origin here, so the task that is no longer pending must be enough.
 */
const ticked = { sections: [{ kind: 'todo', tasks: [{ status: 'completed' }] }] };

test.each([
  ['as it was written', false, generated, [generated]],
  ['edited', true, edited, []],
  ['edited in another language', true, generated, [edited]],
  ['with a ticked task', true, ticked, []],
  ['that is missing', false, null, []],
])('a summary %s has something to lose: %s', (_, expected, summary_document, summary_documents) =>
  expect(isSummaryEdited({ summary_document, summary_documents } as never)).toBe(expected),
);
