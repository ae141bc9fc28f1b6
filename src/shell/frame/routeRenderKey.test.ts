/*
 * Checks which changes of path keep the page mounted with its state, and which moment a path with
 * its query shows.
 */
import { expect, test } from 'vitest';
import { momentInView } from './momentInView.ts';
import { routeRenderKey } from './routeRenderKey.ts';

// `/chat/1` has the key `thread:` and `/projects/p/threads/1` has `thread:p`, so a thread keeps
// its page within one project only. `/meetings/expo` shares the key of the list, but
// `/meetings/expo/sessions/4` is deeper and is its own key.
test.each([
  ['/chat', '/chat/1', true],
  ['/chat/1', '/projects/p/threads/1', false],
  ['/projects/p/threads', '/projects/p/threads/1', true],
  ['/projects/p/threads/1', '/projects/q/threads/1', false],
  ['/chat', '/chat/settings', false],
  ['/settings', '/settings/about', true],
  ['/settings', '/settings/microphone', false],
  ['/meetings', '/meetings/expo', true],
  ['/meetings/expo', '/meetings/expo/sessions/4', false],
])('from %s to %s the page stays: %s', (from, to, stays) => {
  expect(routeRenderKey(from) === routeRenderKey(to)).toBe(stays);
});

// An `id` in the query counts on the timeline but not in the chat, and a negative one is ignored.
test.each([
  ['/timeline', '?id=12', 12],
  ['/timeline', '?id=-1', undefined],
  ['/timeline', '', undefined],
  ['/moments/12', '', 12],
  ['/chat', '?id=12', undefined],
])('%s%s shows moment %s', (path, search, id) => {
  expect(momentInView(path, search)).toBe(id);
});
