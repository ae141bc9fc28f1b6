/*
 * Checks the removal of the old prefix and the addresses that the functions in `appRoutes` build.
 */
import { expect, test } from 'vitest';
import { appRoutes, toAppPath } from './paths.ts';

// Slashes and backslashes after the prefix shrink to one slash, since a browser would read
// `//other.example` as another host. `/v2x` and a `/v2` inside the query are left alone.
test.each([
  ['/v2', '/'],
  ['/v2/', '/'],
  ['/v2/timeline?x=1', '/timeline?x=1'],
  ['/v2?x=/v2/#a', '/?x=/v2/#a'],
  ['/v2//other.example/a', '/other.example/a'],
  ['/v2/\\/other.example', '/other.example'],
  ['/v2x', '/v2x'],
  ['/timeline?next=/v2/a', '/timeline?next=/v2/a'],
])('%s becomes %s', (path, expected) => {
  expect(toAppPath(path)).toBe(expected);
});

// The slash in `a/b` is encoded so that the id stays one path segment, and a blank message adds no
// query.
test.each([
  [appRoutes.chatThread('a/b', '  why? '), '/chat/a%2Fb?message=why%3F'],
  [appRoutes.chatThread('a', ' '), '/chat/a'],
  [appRoutes.project('5', 'files'), '/projects/5/files'],
  [appRoutes.conferenceRecord('s', '1'), '/meetings/s/manage/sessions/1/live'],
  [
    appRoutes.conferenceRecord('s', '1', true, true),
    '/meetings/s/manage/sessions/1/live?resume=1&new_broadcast=1',
  ],
  [
    appRoutes.conferenceRecord('s', '1', false, true),
    '/meetings/s/manage/sessions/1/live?new_broadcast=1',
  ],
])('builds %s', (path, expected) => {
  expect(path).toBe(expected);
});
