/*
 * Checks how a list reader combines loaded goals with shown ones, using real profile lists over a
 * small in-memory state. Each test takes a watcher before handing items to `begin`, as a load of
 * the profile does. The tests cover merging without page requests, and reading pages when the
 * reader restarts in between or an item has disappeared.
 */
import { expect, test } from 'vitest';
import type { ProfileGoal } from '../goal.ts';
import { createListReader } from './listReader.ts';
import { profileLists } from './profileLists.ts';
import { firstProfileState, type ProfileState } from './state.ts';

const goal = (goal_id: string, title = 'loaded') => ({ goal_id, title }) as ProfileGoal;
/**
 * Makes a full page of 100 goals, the size at which the reader assumes that more pages exist.
 */
const pageOf = (page: number) =>
  Array.from({ length: 100 }, (_, position) => goal(`${page}.${position}`));
const brief = (goals: readonly ProfileGoal[]) =>
  goals.map(({ goal_id, title }) => `${goal_id} ${title}`);

/** Creates a list that shows the given goals. */
function listOf(...shown: ProfileGoal[]) {
  let state = { ...firstProfileState(), profile: { goals: shown } } as ProfileState;
  return profileLists({
    get: () => state,
    set: (change) =>
      (state = { ...state, ...(typeof change === 'function' ? change(state) : change) }),
    signal: new AbortController().signal,
  }).goals;
}

const noPages = { readPage: () => Promise.reject(new Error('not needed')), onProgress: () => {} };

test('a response neither reverts later changes nor restores deleted items', () => {
  const ids = ['before', 'gone', 'saved', 'saving', 'deleted'];
  const list = listOf(...ids.map((id) => goal(id, 'shown')));
  list.beginSaving('before')();
  const endSaving = list.beginSaving('saved');
  // The watcher starts after the save of `before` has ended but while `saved` is still running, so
  // the loaded version wins for `before` and the shown one for `saved`.
  const isChanged = list.watchChanges();
  endSaving();
  list.beginSaving('saving');
  list.add(goal('made', 'shown'));
  list.remove('deleted');
  const loaded = ['before', 'saved', 'saving', 'deleted', 'new'].map((id) => goal(id));
  const reader = createListReader({ ...noPages, list, wantedCount: 0 });
  // `gone` is neither loaded nor changed, and five loaded items are too few for a further page, so
  // it disappears.
  expect(brief(reader.begin(loaded, isChanged))).toEqual([
    'before loaded',
    'new loaded',
    'saved shown',
    'saving shown',
    'made shown',
  ]);
});

test('keeps goals in their place until their page has loaded', () => {
  const list = listOf(goal('one', 'shown'), goal('0.0', 'shown'), goal('three', 'shown'));
  const reader = createListReader({ ...noPages, list, wantedCount: Infinity });
  const goals = reader.begin(pageOf(0), list.watchChanges());
  expect(brief(goals.slice(0, 3))).toEqual(['one shown', '0.0 loaded', 'three shown']);
});

test('leaves no gap if the list starts again while a page is loading', async () => {
  const list = listOf();
  const answers: (() => void)[] = [];
  const reader = createListReader({
    list,
    wantedCount: 0,
    readPage: (token = '0') =>
      new Promise((resolve) => {
        const next_page_token = String(Number(token) + 1);
        answers.push(() => resolve({ items: pageOf(Number(token)), next_page_token }));
      }),
    onProgress: () => {},
  });
  const answer = async () => {
    await expect.poll(() => answers).toHaveLength(1);
    answers.pop()!();
  };
  const begin = () => list.setItems(reader.begin(pageOf(0), list.watchChanges()));

  begin();
  // 100 goals are loaded, so `readMore` wants 101: page 0 is read again, and then page 1 is
  // requested.
  const reading = reader.readMore();
  await answer();
  await expect.poll(() => answers).toHaveLength(1);
  // Makes the pending answer for page 1 belong to an outdated pass, which ignores it.
  begin();
  await answer();
  await reading;
  expect(list.items()).toEqual(pageOf(0));

  // The wanted count is still 101, so the new pass reads page 0 and then page 1.
  const again = reader.read();
  await answer();
  await answer();
  await again;
  expect(list.items()).toEqual([...pageOf(0), ...pageOf(1)]);
});

test('removes an item that was deleted after the service had generated the profile', async () => {
  const list = listOf();
  const reader = createListReader({
    list,
    wantedCount: Infinity,
    // The empty token ends the list, so `0.0`, which this page lacks, counts as deleted.
    readPage: async () => ({ items: pageOf(0).slice(1), next_page_token: '' }),
    onProgress: () => {},
  });
  list.setItems(reader.begin(pageOf(0), list.watchChanges()));
  await reader.read();
  expect(list.items()).toEqual(pageOf(0).slice(1));
});
