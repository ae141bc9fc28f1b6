/*
 * Tests the pure functions that turn projects, threads and layout into sidebar rows. Small
 * builders make records with just the fields under test, so the expectations spell out the rules
 * for placement, order, status, the current project and the shortened list.
 */
import { expect, test } from 'vitest';
import {
  type ChatMessageView,
  type ChatThread,
  newChatThread,
  runningTurn,
} from '#features/assistant/chat/threads/thread.ts';
import type { ProfileChatToolProposal } from '#features/assistant/chat/records.ts';
import type { ProjectDeviceRecord, ProjectRecord } from '#features/projects/records.ts';
import { currentProjectOf, projectNodes } from './projectNodes.ts';
import { keepActiveVisible } from '../threads/shellThreads.ts';

/**
 * The device records are empty because projectNodes looks only at how many there are.
 */
const project = (project_id: string, devices = 0) =>
  ({
    project_id,
    bound_devices: Array.from({ length: devices }, () => ({}) as ProjectDeviceRecord),
  }) as ProjectRecord;

/**
 * The overrides come last, so even an explicit undefined wins: that is how a thread without a
 * threadId is made.
 */
const thread = (key: string, known: Partial<ChatThread> = {}): ChatThread => ({
  ...newChatThread('here'),
  key,
  threadId: key,
  title: key,
  updatedAt: 0,
  ...known,
});

/**
 * Only 'here' has a folder on this computer; no project is expanded.
 */
const place = {
  threads: [],
  layout: { expandedProjects: [], projectFileViews: [] },
  bindings: { here: {} },
};

test('a folder on this computer takes precedence over folders on other devices', () => {
  // 'here' is bound locally and also has two devices, 'there' has one device, and 'nowhere' has
  // neither.
  const projects = [project('here', 2), project('there', 1), project('nowhere')];
  const placements = projectNodes({ ...place, projects }).map(({ placement }) => placement);
  expect(placements).toEqual(['local', 'device', 'cloud']);
});

test('lists the threads of a project, the newest first, each with its most important status', () => {
  const proposals = [{ status: 'pending' } as ProfileChatToolProposal];
  // Threads with a higher status also carry the lower ones: 'answers' has a failure, a proposal
  // and a turn, yet counts as running. 'unsent' has neither a threadId nor messages and is left
  // out, while 'refused' is kept for its message.
  const threads = [
    thread('failed', { updatedAt: 1, failure: { message: 'No' } }),
    thread('asks', { updatedAt: 2, failure: { message: 'No' }, proposals }),
    thread('answers', {
      updatedAt: 3,
      failure: { message: 'No' },
      proposals,
      turn: runningTurn({}),
    }),
    thread('put away', { archived: true }),
    thread('unsent', { threadId: undefined }),
    thread('refused', {
      threadId: undefined,
      failure: { message: 'No' },
      messages: [{} as ChatMessageView],
    }),
    thread('elsewhere', { projectId: 'there' }),
  ];
  const [node] = projectNodes({
    ...place,
    projects: [project('here')],
    threads,
    currentThread: 'asks',
  });
  // Sorted by updatedAt 3, 2, 1 and 0; 'refused' comes last because it keeps the builder's default
  // of 0.
  expect(node!.threads.map(({ key, status, active }) => [key, status, active])).toEqual([
    ['answers', 'running', false],
    ['asks', 'attention', true],
    ['failed', 'error', false],
    ['refused', 'error', false],
  ]);
  expect(node!.archived.map(({ key }) => key)).toEqual(['put away']);
});

test.each([
  ['/projects/p', 'p'],
  ['/projects/two%20words/threads/t', 'two words'],
  ['/projects', undefined],
  ['/chat/t', undefined],
])('the path %s belongs to the project %s', (path, id) => {
  // The id is decoded, so 'two%20words' gives 'two words' and can be compared with a project's
  // real id.
  expect(currentProjectOf(path)).toBe(id);
});

test.each([
  { active: 2, shown: [1, 2, 3] },
  { active: 5, shown: [1, 2, 3, 5] },
  { active: 0, shown: [1, 2, 3] },
])('if item $active is active, returns $shown', ({ active, shown }) => {
  const items = [1, 2, 3, 4, 5, 6];
  // An active item beyond the limit is appended without those in between: 5 joins 1, 2 and 3, but
  // 4 stays out. The 0 matches no item, so nothing is added.
  expect(keepActiveVisible(items, 3, (item) => item === active)).toEqual(shown);
});
