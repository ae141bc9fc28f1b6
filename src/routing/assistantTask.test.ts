/*
 * Checks that a task survives the trip through the navigation state only if it is valid, and that
 * thread paths are parsed and built consistently.
 */
import { expect, test } from 'vitest';
import { createAssistantTaskState, readAssistantTaskState } from './assistantTask.ts';
import { legacyThreadLink, parseThreadRoute, threadPath } from './threadRoute.ts';

// Each row is written and read back, and `as never` lets the invalid ones past the type check. The
// prompt keeps its outer spaces while the title is trimmed, and a blank title disappears. An id of
// 1.5 or a missing moment title rejects the whole task, not just the moment.
test.each([
  [
    { prompt: ' Go on ', title: ' Plan ' },
    { prompt: ' Go on ', title: 'Plan' },
  ],
  [{ prompt: 'Go on', title: ' ' }, { prompt: 'Go on' }],
  [{ prompt: ' ' }, undefined],
  [{ prompt: 'Go on', moment: { id: 1.5, title: 'Standup' } }, undefined],
  [{ prompt: 'Go on', moment: { id: 1 } }, undefined],
])('reads only valid tasks from the navigation state: %j', (task, read) =>
  expect(readAssistantTaskState(createAssistantTaskState(task as never))).toEqual(
    read && { ...read, askedAt: expect.any(Number) },
  ),
);

// `/chat/settings` has the same shape as `/chat/s1`, so these rows make sure that `settings` is
// not taken for a thread id.
test.each([
  ['/chat', {}],
  ['/chat/s1', { threadId: 's1' }],
  ['/chat/settings', undefined],
  ['/chat/settings/memory', undefined],
  ['/projects/p1/threads', { projectId: 'p1' }],
  ['/projects/p1/threads/s1', { projectId: 'p1', threadId: 's1' }],
  ['/projects/p1/files', undefined],
])('%s is the thread %j', (path, route) => expect(parseThreadRoute(path)).toEqual(route));

test('a thread has a URL only after the service has created it', () => {
  expect(threadPath({ projectId: 'p1' })).toBeUndefined();
  expect(threadPath({ projectId: 'p1', threadId: 's1' })).toBe('/projects/p1/threads/s1');
  expect(legacyThreadLink('?session=s1&message=m1')).toBe('/chat/s1?message=m1');
  // `%20` decodes to a space, and a blank session gives no link.
  expect(legacyThreadLink('?session=%20')).toBeUndefined();
});
