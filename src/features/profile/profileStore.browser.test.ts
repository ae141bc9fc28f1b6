import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { peopleApi } from '#models/people/api.ts';
import { apiClient } from '#transport/calls/clients.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { profileApi } from './api.ts';
import { useProfileStore } from './profileStore.ts';

const store = useProfileStore.getState;
const goals = () => store().profile!.goals;
const people = () => store().profile!.relations;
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
  await service.script('POST /profile/goals', { drop: 'answer' }, 99);
  expect(await store().createGoal(wish)).toBe(false);
  expect(store().goalActionError).toBeDefined();
  await service.reset();
  expect(await store().createGoal(wish)).toBe(true);
  await store().loadProfile({ force: true });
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

test('people can be joined at the next try, though one of them was deleted elsewhere', async () => {
  const [target, gone, other] = people();
  await peopleApi.deleteProfileRelation(gone!.relation_id, gone!.etag!);
  const merged = { person_name: target!.person_name, roles: target!.roles };
  const merge = (...sources: string[]) =>
    store().mergeRelations(target!.relation_id, sources, merged);
  const count = people().length;
  expect(await merge(gone!.relation_id, other!.relation_id)).toBe(false);
  expect(people()).toHaveLength(count - 1);
  expect(await merge(other!.relation_id)).toBe(true);
  expect(people()).toHaveLength(count - 2);
});

test('what others have written of somebody is shown before they go into somebody else', async () => {
  const [target, source] = people();
  const { relation_id: id, person_name, roles, etag } = source!;
  await peopleApi.updateProfileRelation(id, { person_name, roles, description: 'Owes tea' }, etag!);
  const merge = () => store().mergeRelations(target!.relation_id, [id]);
  expect(await merge()).toBe(false);
  expect(people()[1]).toMatchObject({ description: 'Owes tea' });
  expect(await merge()).toBe(true);
});

test('of a long list, whoever was deleted or changed elsewhere is found out', async () => {
  await signIn('maud@example.com');
  await store().loadMoreRelations();
  const [near, far] = [people()[3]!, people()[150]!];
  await peopleApi.deleteProfileRelation(near.relation_id, near.etag!);
  const renamed = { person_name: 'Ada Two', roles: far.roles };
  await peopleApi.updateProfileRelation(far.relation_id, renamed, far.etag!);

  const described = { ...renamed, description: 'Rows' };
  expect(await store().updateRelation(far.relation_id, described)).toBe(false);
  expect(people()[150]).toMatchObject(renamed);
  await store().loadProfile({ force: true });
  expect(people().map(({ relation_id }) => relation_id)).not.toContain(near.relation_id);
  expect(people()[149]).toMatchObject(renamed);
});

test('what is deleted while the profile is read does not come back', async () => {
  const {
    profile_etag,
    goals: [goal],
    relations: [person],
  } = store().profile!;
  const { data } = await apiClient.request({ method: 'GET', url: '/profile' });
  await service.reset();
  await service.script('GET /profile', { held: true, body: { ...Object(data), profileEtag: '' } });
  const reading = store().awaitNewProfile(profile_etag);
  await expect.poll(() => service.requests()).toHaveLength(1);
  expect(await store().deleteGoal(goal!.goal_id)).toBe(true);
  expect(await store().deleteRelation(person!.relation_id)).toBe(true);
  await service.release();
  await reading;
  expect(store().profile).toMatchObject({ profile_etag: '' });
  expect(goals()).not.toContainEqual(expect.objectContaining({ goal_id: goal!.goal_id }));
  const { relation_id } = person!;
  expect(people()).not.toContainEqual(expect.objectContaining({ relation_id }));
});

test('whoever deletes what is gone already is told of no failure', async () => {
  const { relation_id } = people()[0]!;
  await service.script('DELETE /profile/relations/*', { drop: 'answer' }, 99);
  expect(await store().deleteRelation(relation_id)).toBe(false);
  await service.reset();
  expect(await store().deleteRelation(relation_id)).toBe(true);
});

test('what the service learns later leaves a long list whole', async () => {
  await signIn('maud@example.com');
  expect(goals()).toHaveLength(130);
  expect(store().relationsCursor.hasMore).toBe(true);
  await store().loadMoreRelations();
  expect(people()).toHaveLength(200);

  const learning = store().awaitNewProfile(store().profile!.profile_etag);
  await profileApi.createProfileGoal(wish);
  await learning;
  expect(goals()).toHaveLength(131);
  expect(store().profile!.relations).toHaveLength(200);
  await store().loadMoreRelations();
  expect(store().profile!.relations).toHaveLength(300);
  await store().loadAllRelations();
  expect(store().relationsCursor.hasMore).toBe(false);
  expect(store()).toMatchObject({ loadingMoreGoals: false, goalsCursor: { hasMore: false } });
});
