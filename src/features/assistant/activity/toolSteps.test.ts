/*
 * Checks how tool calls are grouped into steps, and how tool names are sorted into kinds.
 */
import { expect, test } from 'vitest';
import type { ProfileChatToolCall } from '../chat/records.ts';
import { fileToolKind, groupToolSteps, stepKind } from './toolSteps.ts';

/**
 * Builds a call that succeeded on the server `device`, unless `rest` says otherwise. The id is
 * made from the arguments, so calls with different arguments get different ids.
 */
const call = (tool: string, rest: Partial<ProfileChatToolCall> = {}): ProfileChatToolCall => ({
  call_id: `${tool}${JSON.stringify(rest)}`,
  server: 'device',
  tool,
  status: 'succeeded',
  ...rest,
});

test('groups consecutive calls of the same kind into one step with the worst of their results', () => {
  const steps = groupToolSteps([
    call('local_read_file', { status: 'failed', error_message: 'gone', paths: ['a', 'b'] }),
    call('local_read_file', { paths: ['b', 'c'] }),
    call('local_search', { status: 'started' }),
    call('local_read_file'),
  ]);
  // The first two calls merge: one failure makes the step failed, and the shared path `b` is kept
  // once. The last call uses the same tool, but the search in between keeps it apart.
  expect(steps).toMatchObject([
    { count: 2, status: 'failed', errors: ['gone'], paths: ['a', 'b', 'c'] },
    { count: 1, status: 'running' },
    { count: 1, status: 'done' },
  ]);
  expect(steps.map(({ tools }) => fileToolKind(tools))).toEqual(['read', 'search', 'read']);
});

// The cases cover prefixes that must be removed first, a server name in capitals, and
// `get_document`, which reads although its name ends like that of a tool that writes files.
test.each([
  ['vorlane', 'vorlane_search_moments', 'search'],
  ['vorlane', 'vorlane__vorlane_create_user_todo', 'write'],
  ['assistant', 'create_document', 'file'],
  ['assistant', 'get_document', 'read'],
  ['assistant', 'save_memory', 'memory'],
  ['Web', 'fetch', 'web'],
  ['harness', 'harness:local_run_script', 'local'],
])('classifies %s %s as %s', (server, tool, kind) => expect(stepKind({ server, tool })).toBe(kind));
