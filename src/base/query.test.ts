/*
 * Checks which values reach the query and how lists and nested records are named. Empty values are
 * dropped, but 0 is kept.
 */
import { expect, test } from 'vitest';
import { type Query, toSearchParams, withPageQuery } from './query.ts';

test.each<[Query, string]>([
  [{ query: 'a b', type: undefined, status: null, tag: '', offset: 0 }, 'query=a b&offset=0'],
  [
    { statuses: ['A', 'B'], idempotency: { key: 'k' } },
    'statuses[]=A&statuses[]=B&idempotency[key]=k',
  ],
  [
    [
      ['includes', 'X'],
      ['includes', 'Y'],
    ],
    'includes=X&includes=Y',
  ],
  [
    withPageQuery({ kind: 'K', page: { limit: 5 } }, { 'page.limit': 5, 'page.page_token': '' }),
    'kind=K&page.limit=5',
  ],
])('writes the query %j', (query, written) => {
  // Joins the decoded pairs by hand, because `URLSearchParams.toString()` would percent-encode the
  // brackets.
  const pairs = [...toSearchParams(query)].map((pair) => pair.join('='));
  expect(pairs.join('&')).toBe(written);
});
