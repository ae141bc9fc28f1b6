/*
 * Checks against a running service what happens when a request is handled but its response gets
 * lost or arrives late. The tables hand closures to shared test bodies: a repeated create must
 * leave one entry, and a repeated save must succeed although its etag is from before the first
 * attempt. The last test delays a response instead and changes the project store in the meantime.
 * All tests use the session stored at the start, and created entries stay in the service, so the
 * create test compares against a count it takes first.
 */
import { service } from '#base/testing/service.ts';
import { beforeAll, expect, test, vi } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { peopleApi } from '#models/people/api.ts';
import { profileApi } from '#features/profile/api.ts';
import { schedulesApi } from '#features/schedules/api.ts';
import { todosApi } from '#features/personal/todos/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { projectApi } from '#features/projects/api.ts';
import { knowledgeApi } from './organization/api.ts';
import { emptyDraft } from './organization/draft.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';

beforeAll(async () => storeTokens(await service.signIn()));

/** Sends the next request to the service, but drops the response. */
function loseNextAnswer(): void {
  // Taken before the spy is installed, so that the mock can still pass the request on.
  const { fetch } = window;
  // Replaces one call only, so the repeated request gets its response.
  vi.spyOn(window, 'fetch').mockImplementationOnce(async (...request) => {
    // Waiting for the response means that the service has handled the request before the caller
    // sees a failure.
    await fetch(...request);
    // Browsers reject `fetch` with a `TypeError` when the network fails, so the client treats this
    // like a real failure.
    throw new TypeError('Failed to fetch');
  });
}

const name = 'Ridge walk';
const appointment = { title: name, start_at: '2030-03-05T09:00:00Z', time_zone: 'UTC' };

test.each([
  [
    'text for the organisation',
    () => knowledgeApi.createKnowledge({ ...emptyDraft, title: name, content: name }),
    async () => (await knowledgeApi.listKnowledge()).items,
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
  'creates one %s if the request is repeated after a lost response, and a second one for a new request',
  async (_, make, list) => {
    // With 4 entries at the start, the lost request and its repetition must give 5, and the later
    // new request 6.
    const before = (await list()).length;
    loseNextAnswer();
    await expect(make()).rejects.toThrow('Network Error');
    const made = await make();
    const kept = await list();
    expect(kept).toHaveLength(before + 1);
    expect(kept).toContainEqual(made);
    // The arguments are the same as before. Only the success in between makes this a new request,
    // so content alone must not decide what counts as a repetition.
    await make();
    expect(await list()).toHaveLength(before + 2);
  },
);

const goal = { title: name, kind: 'unspecified', status: 'active', progress_target: 3 } as const;

test.each([
  [
    'an appointment',
    async () => {
      const made = await schedulesApi.createScheduleEvent({ content: appointment });
      const done = { content: { ...appointment, location: 'Pier' }, status: 'done' } as const;
      // Both attempts send the etag from the creation. The first attempt has already changed the
      // appointment, so the second one arrives with an outdated etag.
      return () => schedulesApi.updateScheduleEvent(made.schedule_id, done, made.etag);
    },
  ],
  [
    'a person',
    async () => {
      const person = { person_name: name, roles: [{ type: 'friend' as const }] };
      const { relation_id, etag } = await peopleApi.createProfileRelation(person);
      const renamed = { ...person, person_name: 'Ridge' };
      return () => peopleApi.updateProfileRelation(relation_id, renamed, etag!);
    },
  ],
  [
    'a goal',
    async () => {
      const { goal_id, etag } = await profileApi.createProfileGoal(goal);
      return () => profileApi.updateProfileGoal(goal_id, { ...goal, title: 'Ridge' }, etag!);
    },
  ],
  [
    'the progress of a goal',
    async () => {
      const { goal_id, etag } = await profileApi.createProfileGoal(goal);
      return () => profileApi.updateProfileGoalState(goal_id, { progress_current: 2 }, etag!);
    },
  ],
])('saves %s again after a lost response without a conflict', async (_, prepare) => {
  const save = await prepare();
  loseNextAnswer();
  await expect(save()).rejects.toThrow('Network Error');
  await expect(save()).resolves.toBeTruthy();
});

test('ignores an outdated response if the user saves or deletes a project while it is loading', async () => {
  const { fetchProject, upsertProject, removeProject } = useProjectStore.getState();
  const { project_id } = await projectApi.createProject({ name: 'Regatta', description: '' });
  const description = () => useProjectStore.getState().projects[project_id]?.description;
  /** Loads the project, and runs `work` before the response arrives. */
  async function readDuring(work: () => Promise<void>) {
    const { fetch } = window;
    vi.spyOn(window, 'fetch').mockImplementationOnce(async (...request) => {
      // The response is fetched before `work` runs, so it holds the state from before the change.
      const answer = await fetch(...request);
      await work();
      return answer;
    });
    await fetchProject(project_id).catch(() => undefined);
  }
  await readDuring(async () =>
    upsertProject(await projectApi.updateProject(project_id, { description: 'New' })),
  );
  expect(description()).toBe('New');
  await readDuring(async () => {
    await projectApi.deleteProject(project_id);
    removeProject(project_id);
  });
  // The late response still contains the project and must not bring it back into the store.
  expect(description()).toBeUndefined();
});
