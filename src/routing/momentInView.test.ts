/*
 * Checks that the timeline takes its moment from the query and the moment page from its path,
 * while the chat ignores `id`.
 */
import { expect, test } from 'vitest';
import { momentInView } from './momentInView.ts';

test.each([
  ['/timeline', '?id=12', 12],
  ['/timeline', '?id=-1', undefined],
  ['/timeline', '', undefined],
  ['/moments/12', '', 12],
  ['/chat', '?id=12', undefined],
])('%s%s shows moment %s', (path, search, id) => {
  expect(momentInView(path, search)).toBe(id);
});
