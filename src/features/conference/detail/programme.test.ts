/*
 * Checks how a newly read first part is merged into a longer programme that is already loaded.
 */
import { expect, test } from 'vitest';
import { type Programme, withFurtherSessions } from './programme.ts';

const programme = (ids: number[], next_page_token = ''): Programme =>
  ({ items: ids.map((session_id) => ({ session_id })), next_page_token }) as Programme;

test.each([
  ['keeps further ones', [1, 2, 3, 4, 5], [1, 2], [1, 2, 3, 4, 5]],
  ['drops one that is gone', [1, 2, 3, 4, 5], [1, 3], [1, 3, 4, 5]],
  ['takes a new one in its place', [1, 2, 3, 4, 5], [1, 9], [1, 9, 2, 3, 4, 5]],
])('a programme read again %s', (_, known, fresh, expected) => {
  // The token must stay `after 5`: with `after 2`, the next part would bring sessions 3 to 5
  // again.
  const read = withFurtherSessions(programme(known, 'after 5'), programme(fresh, 'after 2'));
  expect(read).toEqual(programme(expected, 'after 5'));
});

// An empty token means that nothing follows, so session 3 is dropped.
test('a programme read whole is the whole programme', () => {
  expect(withFurtherSessions(programme([1, 2, 3]), programme([1, 2]))).toEqual(programme([1, 2]));
});
