/*
 * Checks which sources become links and which field of a draft is reported first.
 */
import { expect, test } from 'vitest';
import { emptyDraft, knowledgeDraftError, safeKnowledgeSourceHref } from './draft.ts';

// URL parsers drop line breaks, so the scheme split by `\n` is a script address too.
test.each([
  ['https://example.com/a b', 'https://example.com/a%20b'],
  ['http://example.com', 'http://example.com/'],
  ['javascript:alert(1)', undefined],
  ['java\nscript:alert(1)', undefined],
  ['/manual.pdf', undefined],
  ['Shelf 3', undefined],
  [undefined, undefined],
])('turns the source %j into the link %j', (source, address) => {
  expect(safeKnowledgeSourceHref(source)).toBe(address);
});

// Each row overrides `emptyDraft`; `{}` lacks title and content, yet only 'title' is returned.
test.each([
  [{}, 'title'],
  [{ title: 'Hours', content: ' ' }, 'content'],
  [{ title: 'Hours', content: '9 to 5', source_type: 'link' }, 'source_uri'],
  [{ title: 'Hours', content: '9 to 5', source_type: 'file' }, undefined],
] as const)('returns the first invalid field of %j: %s', (draft, field) => {
  expect(knowledgeDraftError({ ...emptyDraft, ...draft })).toBe(field);
});
