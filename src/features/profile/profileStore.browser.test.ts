import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { peopleApi } from '#features/people/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { profileApi } from './api.ts';
import { useProfileStore } from './profileStore.ts';

const store = useProfileStore.getState;
const goals = () => store().profile!.goals;
const titled = (title: string) => goals().filter((goal) => goal.title === title);
const wish = { title: 'Learn to juggle', kind: 'habit', status: 'active' } as const;

async function signIn(email?: string) {
  await service.reset();
  resetSession();
  storeTokens(await service.signIn(email));
  await store().loadProfile();
}

beforeEach(() => signIn());

test('a goal whose answer was lost is made once, however often it is saved', async () => {
  await service.script('POST /profile/goals', { drop: 'answer' }, 9);
  expect(await store().createGoal(wish)).toBe(false);
  expect(store().goalActionError).toBeDefined();
  await service.reset();
  expect(await store().createGoal(wish)).toBe(true);
  await store().loadProfile(true);
  expect(titled(wish.title)).toHaveLength(1);
});

test('a goal that was changed elsewhere can be changed at the next try', async () => {
  const { goal_id, etag } = goals()[0]!;
  await profileApi.updateProfileGoalState(goal_id, { progress_current: 7 }, etag!);
  expect(await store().updateGoalState(goal_id, { status: 'paused' })).toBe(false);
  expect(goals()[0]).toMatchObject({ status: 'active', progress_current: 7 });
  expect(await store().updateGoalState(goal_id, { due_at: null })).toBe(true);
  expect(goals()[0]).toMatchObject({ due_at: undefined, progress_current: 7 });
});

test('a person who was changed elsewhere is read again', async () => {
  const { relation_id, person_name, roles, etag } = store().profile!.relations[0]!;
  const input = { person_name, roles, description: 'Likes tea' };
  await peopleApi.updateProfileRelation(relation_id, input, etag!);
  expect(await store().deleteRelation(relation_id)).toBe(false);
  expect(store().profile!.relations[0]).toMatchObject({ description: 'Likes tea' });
  expect(await store().deleteRelation(relation_id)).toBe(true);
});

test('of a long list, whoever was deleted or changed elsewhere is found out', async () => {
  await signIn('ada@example.com');
  await store().loadMoreRelations();
  await store().loadMoreRelations();
  const people = store().profile!.relations;
  const [near, far, changed] = [people[3]!, people[150]!, people[160]!];
  for (const { relation_id, etag } of [near, far])
    await peopleApi.deleteProfileRelation(relation_id, etag!);
  const { relation_id, roles } = changed;
  await peopleApi.updateProfileRelation(
    relation_id,
    { person_name: 'Ada Two', roles },
    changed.etag!,
  );

  expect(await store().deleteRelation(far.relation_id)).toBe(false);
  expect(await store().deleteRelation(relation_id)).toBe(false);
  const names = store().profile!.relations.map(({ person_name }) => person_name);
  expect(names).toHaveLength(198);
  expect(names).toContain('Ada Two');
  expect(await store().deleteRelation(relation_id)).toBe(true);
});

test('what is deleted while the profile is read does not come back', async () => {
  const { goal_id } = goals()[0]!;
  await service.hold('GET /profile');
  const reading = store().loadProfile(true);
  await expect
    .poll(() => service.requests())
    .toContainEqual(expect.objectContaining({ call: 'GET /profile' }));
  expect(await store().deleteGoal(goal_id)).toBe(true);
  await service.release();
  await reading;
  expect(goals().map((goal) => goal.goal_id)).not.toContain(goal_id);
});

test('what the service learns later leaves a long list whole', async () => {
  await signIn('ada@example.com');
  expect(goals()).toHaveLength(130);
  expect(store().relationsCursor.hasMore).toBe(true);
  await store().loadMoreRelations();
  await store().loadMoreRelations();
  expect(store().profile!.relations).toHaveLength(200);

  const learning = store().awaitNewProfile(store().profile!.profile_etag);
  await profileApi.createProfileGoal(wish);
  await learning;
  expect(goals()).toHaveLength(131);
  expect(store().profile!.relations).toHaveLength(200);
  await store().loadMoreRelations();
  expect(store().profile!.relations).toHaveLength(300);
  expect(store()).toMatchObject({ loadingMoreGoals: false, goalsCursor: { hasMore: false } });
});
