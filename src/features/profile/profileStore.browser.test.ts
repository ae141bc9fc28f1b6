/*
 * Runs the profile store against a test service whose replies can be held back, dropped or
 * scripted. Every test starts signed in with a loaded profile. Changes from elsewhere are made by
 * calling `profileApi` or `peopleApi` directly, which leaves the store with an old etag. The
 * store's actions resolve to true or false, so the tests check that answer first and then the
 * state it left behind.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { peopleApi } from '#models/people/api.ts';
import { apiClient } from '#transport/calls/clients.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { profileApi } from './api.ts';
import { useProfileStore } from './profileStore.ts';

/**
 * Reads the state anew at each call. The helpers below build on it, so they have to be called
 * again after a change; a list kept from before would be out of date.
 */
const store = useProfileStore.getState;
const goals = () => store().profile!.goals;
const people = () => store().profile!.relations;
/**
 * Returns a list and not the first match, so that duplicates can be counted.
 */
const titled = (title: string) => goals().filter((goal) => goal.title === title);
const wish = { title: 'Learn to juggle', kind: 'habit', status: 'active' } as const;

/**
 * The profile is loaded last, when the service and the session have been reset and the new tokens
 * are stored.
 */
async function signIn(email?: string) {
  await service.reset();
  resetSession();
  storeTokens(await service.signIn(email));
  await store().loadProfile();
}

beforeEach(() => signIn());

test('creates a goal only once if the response is lost and the user saves again', async () => {
  // The service handles the request but its answer is lost, so the store reports a failure
  // although the goal exists.
  await service.script('POST /profile/goals', { drop: 'answer' }, 99);
  expect(await store().createGoal(wish)).toBe(false);
  expect(store().goalActionError).toBeDefined();
  await service.reset();
  // The same input is saved again. It has to count as the same creation, or there would be two
  // goals.
  expect(await store().createGoal(wish)).toBe(true);
  // Forces a new read, because the local list would not show a duplicate that exists only on the
  // service.
  await store().loadProfile({ force: true });
  expect(titled(wish.title)).toHaveLength(1);
});

// The later calls are awaited before the release, so they have to be refused at once and not
// queued behind the first.
test('runs only one change of the same goal at a time', async () => {
  const { goal_id: id } = goals()[0]!;
  await service.hold('PATCH /profile/goals/*');
  const first = store().updateGoal(id, wish);
  expect(await store().updateGoal(id, { ...wish, title: 'Learn to row' })).toBe(false);
  expect(await store().updateGoalState(id, { status: 'paused' })).toBe(false);
  expect(await store().deleteGoal(id)).toBe(false);
  await service.release();
  expect(await first).toBe(true);
  // The title is still the one from the first change, so the refused one left no trace.
  expect(goals()[0]).toMatchObject(wish);
});

test('runs only one change of the same person at a time', async () => {
  const { relation_id: id, person_name, roles } = people()[0]!;
  const input = { person_name, roles, description: 'Likes tea' };
  await service.hold('PUT /profile/relations/*');
  const first = store().updateRelation(id, input);
  expect(await store().updateRelation(id, { person_name, roles })).toBe(false);
  expect(await store().deleteRelation(id)).toBe(false);
  // The busy person is only a source here and the target is free. The merge is refused all the
  // same, since it would remove the person being saved.
  expect(await store().mergeRelations(people()[1]!.relation_id, [id])).toBe(false);
  await service.release();
  expect(await first).toBe(true);
  expect(people()[0]).toMatchObject(input);
});

// The later calls finish before the release, although one uses the same route as a held request.
// Each hold therefore catches just the first match, and new items must not wait for those being
// saved.
test('saves new goals and people while others are being saved', async () => {
  const count = goals().length;
  await service.hold('POST /profile/goals');
  await service.hold('PUT /profile/relations/*');
  const { relation_id, person_name, roles } = people()[0]!;
  const first = [
    store().createGoal(wish),
    store().updateRelation(relation_id, { person_name, roles, description: 'Likes tea' }),
  ];
  expect(await store().createGoal({ ...wish, title: 'Learn to row' })).toBe(true);
  expect(await store().createRelation({ person_name: 'Noor', roles: [] })).toBe(true);
  await service.release();
  expect(await Promise.all(first)).toEqual([true, true]);
  // Two goals were created, one held and one not; neither may overwrite the other in the list.
  expect(goals()).toHaveLength(count + 2);
});

test('after a conflict, loads the goal again so that the next change succeeds', async () => {
  const { goal_id, etag } = goals()[0]!;
  // Goes past the store, which still has the etag from before this change.
  await profileApi.updateProfileGoalState(goal_id, { progress_current: 7 }, etag!);
  expect(await store().updateGoalState(goal_id, { status: 'paused' })).toBe(false);
  // The refused pause is not shown, but the progress of 7 from elsewhere is, so the goal was read
  // again.
  expect(goals()[0]).toMatchObject({ status: 'active', progress_current: 7 });
  // Succeeds only with the new etag. It names just the date, so the progress has to stay at 7.
  expect(await store().updateGoalState(goal_id, { due_at: null })).toBe(true);
  expect(goals()[0]).toMatchObject({ due_at: undefined, progress_current: 7 });
});

// A deletion must not remove a person with changes that the user has not seen. The first attempt
// only brings in the description; the second deletes.
test('after a conflict, loads the person again so that the next change succeeds', async () => {
  const { relation_id, person_name, roles, etag } = store().profile!.relations[0]!;
  const input = { person_name, roles, description: 'Likes tea' };
  await peopleApi.updateProfileRelation(relation_id, input, etag!);
  expect(await store().deleteRelation(relation_id)).toBe(false);
  expect(store().profile!.relations[0]).toMatchObject({ description: 'Likes tea' });
  expect(await store().deleteRelation(relation_id)).toBe(true);
});

test('merges people at the second attempt if one of them was deleted elsewhere', async () => {
  const [target, gone, other] = people();
  await peopleApi.deleteProfileRelation(gone!.relation_id, gone!.etag!);
  const merged = { person_name: target!.person_name, roles: target!.roles };
  const merge = (...sources: string[]) =>
    store().mergeRelations(target!.relation_id, sources, merged);
  // Taken while the store still lists the person who was deleted elsewhere. The failed merge
  // brings the list to one less, and the successful one to two less.
  const count = people().length;
  // One missing source makes the whole merge fail, so `other` is still there for the second
  // attempt.
  expect(await merge(gone!.relation_id, other!.relation_id)).toBe(false);
  expect(people()).toHaveLength(count - 1);
  expect(await merge(other!.relation_id)).toBe(true);
  expect(people()).toHaveLength(count - 2);
});

test('shows a change from elsewhere before the changed person is merged', async () => {
  const [target, source] = people();
  const { relation_id: id, person_name, roles, etag } = source!;
  await peopleApi.updateProfileRelation(id, { person_name, roles, description: 'Owes tea' }, etag!);
  const merge = () => store().mergeRelations(target!.relation_id, [id]);
  // A merge also checks the source for changes, not just the target. It is refused until the new
  // description has been shown.
  expect(await merge()).toBe(false);
  expect(people()[1]).toMatchObject({ description: 'Owes tea' });
  expect(await merge()).toBe(true);
});

test('notices people in a long list who were changed or deleted elsewhere', async () => {
  await signIn('maud@example.com');
  await store().loadMoreRelations();
  // With 100 people to a page, index 3 is on the first page and index 150 on the second.
  const [near, far] = [people()[3]!, people()[150]!];
  await peopleApi.deleteProfileRelation(near.relation_id, near.etag!);
  const renamed = { person_name: 'Ada Two', roles: far.roles };
  await peopleApi.updateProfileRelation(far.relation_id, renamed, far.etag!);

  const described = { ...renamed, description: 'Rows' };
  expect(await store().updateRelation(far.relation_id, described)).toBe(false);
  // Only the person in conflict is read again. The other deletion has not been noticed yet, so the
  // index is still 150.
  expect(people()[150]).toMatchObject(renamed);
  await store().loadProfile({ force: true });
  expect(people().map(({ relation_id }) => relation_id)).not.toContain(near.relation_id);
  // With the deleted person gone from index 3, everybody behind moves up by one, from 150 to 149.
  expect(people()[149]).toMatchObject(renamed);
});

test('keeps goals and people deleted if the user deletes them while the profile is loading', async () => {
  const {
    profile_etag,
    goals: [goal],
    relations: [person],
  } = store().profile!;
  // Copies the reply while the goal and the person still exist, so that the scripted answer brings
  // both back.
  const { data } = await apiClient.request({ method: 'GET', url: '/profile' });
  await service.reset();
  await service.script('GET /profile', { held: true, body: { ...Object(data), profileEtag: '' } });
  const reading = store().awaitNewProfile(profile_etag);
  // Makes sure that the read is under way before anything is deleted. The reset above cleared the
  // earlier requests from the count.
  await expect.poll(() => service.requests()).toHaveLength(1);
  expect(await store().deleteGoal(goal!.goal_id)).toBe(true);
  expect(await store().deleteRelation(person!.relation_id)).toBe(true);
  await service.release();
  await reading;
  // Proves that the late reply was stored. Without this, the checks below would also pass if it
  // had been ignored.
  expect(store().profile).toMatchObject({ profile_etag: '' });
  expect(goals()).not.toContainEqual(expect.objectContaining({ goal_id: goal!.goal_id }));
  const { relation_id } = person!;
  expect(people()).not.toContainEqual(expect.objectContaining({ relation_id }));
});

test('deletes a person without an error if they have already been deleted', async () => {
  const { relation_id } = people()[0]!;
  await service.script('DELETE /profile/relations/*', { drop: 'answer' }, 99);
  expect(await store().deleteRelation(relation_id)).toBe(false);
  await service.reset();
  // The person is already gone from the service, but the store still lists them. The wanted state
  // is reached, so this counts as a success.
  expect(await store().deleteRelation(relation_id)).toBe(true);
});

test('keeps all loaded goals and people when a new profile arrives', async () => {
  await signIn('maud@example.com');
  // Signing in loads all the goals, while people come a page at a time.
  expect(goals()).toHaveLength(130);
  expect(store().relationsCursor.hasMore).toBe(true);
  await store().loadMoreRelations();
  expect(people()).toHaveLength(200);

  // Starts waiting with the current etag before the goal is created, so that the creation is the
  // news that ends the wait.
  const learning = store().awaitNewProfile(store().profile!.profile_etag);
  await profileApi.createProfileGoal(wish);
  await learning;
  expect(goals()).toHaveLength(131);
  expect(store().profile!.relations).toHaveLength(200);
  // The cursor has to survive the new profile: the next page takes the list from 200 to 300 and
  // does not repeat people already loaded.
  await store().loadMoreRelations();
  expect(store().profile!.relations).toHaveLength(300);
  await store().loadAllRelations();
  expect(store().relationsCursor.hasMore).toBe(false);
  expect(store()).toMatchObject({ loadingMoreGoals: false, goalsCursor: { hasMore: false } });
});
