/*
 * Checks that repeating a create call after a lost answer doesn't make a second record.
 * `loseNextAnswer` has to be called right before the call that should fail, since it affects a
 * single request. The tests then repeat the call with the same input and compare its result with
 * the list from the service.
 */
import { service } from '#base/testing/service.ts';
import { beforeAll, expect, test, vi } from 'vitest';
import { momentsApi } from '#records/moments/api.ts';
import { schedulesApi } from '#features/personal/schedules/api.ts';
import { todosApi } from '#features/personal/todos/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { projectApi } from './api.ts';
import { isProjectConflict } from './failures.ts';
import { knowledgeFoldersApi } from './knowledge/api.ts';

beforeAll(async () => storeTokens(await service.signIn()));

/** Lets the service answer the next request, and this client not hear it. */
function loseNextAnswer(): void {
  // Keeps the real function before the spy replaces it, because the mock still has to send the
  // request.
  const { fetch } = window;
  vi.spyOn(window, 'fetch').mockImplementationOnce(async (...request) => {
    // Waits for the answer before it throws, so the service has handled the request by the time
    // the caller sees a failure.
    await fetch(...request);
    throw new TypeError('Failed to fetch');
  });
}

const name = 'Ridge walk';
const appointment = { title: name, start_at: '2030-03-05T09:00:00Z', time_zone: 'UTC' };

test.each([
  [
    'folder',
    () => knowledgeFoldersApi.createKnowledgeFolder(name),
    () => knowledgeFoldersApi.listKnowledgeFolders(),
  ],
  [
    'todo',
    () => todosApi.createTodo({ title: name }),
    async () => (await todosApi.listTodos()).items,
  ],
  [
    'appointment',
    () => schedulesApi.createScheduleEvent({ content: appointment }),
    async () => (await schedulesApi.listScheduleEvents()).items,
  ],
  [
    'note',
    () => momentsApi.createMoment({ title: name }),
    async () => (await momentsApi.listMoments()).moments,
  ],
])(
  'a %s is made once when the first answer got lost, and twice when asked for twice',
  async (_, make, list) => {
    // The service may already hold records, so the test compares with this count instead of fixed
    // numbers.
    const before = (await list()).length;
    loseNextAnswer();
    await expect(make()).rejects.toThrow('Network Error');
    const made = await make();
    const kept = await list();
    // With 3 records before, there must be 4 now: the lost request made one, and the repeated call
    // returned that same record.
    expect(kept).toHaveLength(before + 1);
    expect(kept).toContainEqual(made);
    // The previous call got its answer, so the same input now counts as a new request and makes
    // another record.
    await make();
    expect(await list()).toHaveLength(before + 2);
  },
);

test('a project whose answer got lost is found again, though its name is taken by then', async () => {
  const make = () => projectApi.createProject({ name, description: '' });
  loseNextAnswer();
  await expect(make()).rejects.toThrow('Network Error');
  const made = await make();
  expect((await projectApi.listProjects('owned')).items).toContainEqual(made);
  // The second call was answered, so this third one is a new request for a name that is taken.
  // `catch` turns the rejection into a value that can be checked.
  expect(isProjectConflict(await make().catch((failure) => failure))).toBe(true);
});
