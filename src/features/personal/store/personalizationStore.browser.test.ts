import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import {
  closeVoiceprintEnrollmentPrompt,
  useVoiceprintEnrollmentPrompt,
} from '#features/speakers/voiceprints/enrollmentPrompt.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { todosApi } from '../todos/api.ts';
import type { Suggestion } from '../suggestions/suggestion.ts';
import { testSuggestion } from '../suggestions/testSuggestion.ts';
import { usePersonalizationStore } from './personalizationStore.ts';
import { suggestionViewKey } from './suggestionViews.ts';
import { todoViewKey } from './todoActions.ts';

/**
 * This is the getter, not the state. Call it again for each look, because a state object that was
 * kept does not show later changes.
 */
const store = usePersonalizationStore.getState;
let accessToken: string;

// The session is reset before the new tokens are stored, so that they belong to the new session.
// The access token is also kept here, because `say` posts to the service directly.
beforeEach(async () => {
  await service.reset();
  resetSession();
  const tokens = await service.signIn();
  accessToken = tokens.access_token;
  storeTokens(tokens);
});

/** Creates a note and processes it, as another device of the user would. The service finds suggestions in its text. */
async function say(text: string): Promise<void> {
  const sources = [{ type: 'SOURCE_TYPE_TEXT', text }];
  const note = { title: text, type: 'MOMENT_TYPE_NOTE', sources };
  const { moment } = (await service.post('/moments', note, accessToken)) as unknown as {
    moment: { id: string };
  };
  await service.post(`/moments/${moment.id}/processing-jobs`, {}, accessToken);
}

/**
 * Reads the list without any filter, in its order. It is empty as long as that list has not been
 * created, so polling it before the load has ended is fine.
 */
const listed = (): Suggestion[] =>
  (store().suggestionViews[suggestionViewKey()]?.ids ?? []).map((id) => store().suggestions[id]!);
const titles = () => listed().map(({ todo, hotword }) => todo?.title ?? hotword?.phrase);
/**
 * Compares the whole call, so requests to longer paths under the same one are not counted.
 */
const asked = async (call: string) =>
  (await service.requests()).filter((request) => request.call === call).length;

test.each([
  [
    'cannot be read',
    'ferns',
    { status: 200, body: { suggestions: [{ suggestionId: 'odd', kind: 99 }] } },
  ],
  ['is refused', 'palms', { status: 403 }],
])('still loads later suggestions if a suggestion %s', async (_, what, answer) => {
  // Loading also starts the listening for changes, which is how the store learns of the notes that
  // follow.
  await store().loadSuggestions();
  await service.script('GET /suggestions', answer);
  await say(`I will water the ${what}.`);
  // The first request was the load, the second is the one for the changed suggestion, which gets
  // the scripted answer. Without this wait, the second note could arrive early enough to be caught
  // by that answer too.
  await expect.poll(() => asked('GET /suggestions')).toBe(2);
  await say(`I will wash the ${what}.`);
  await expect.poll(titles).toContain(`Wash the ${what}`);
  // The failed suggestion is passed over and not asked for again, unlike after a lost connection,
  // which the next test covers.
  expect(titles()).not.toContain(`Water the ${what}`);
});

test('loads a changed suggestion again after the connection was lost', async () => {
  await store().loadSuggestions();
  // Only the request for the changed suggestion is dropped. Nothing in the test asks again, so the
  // title can appear only if the store retries by itself.
  await service.script('GET /suggestions', { drop: 'request' });
  await say('I will water the third fern.');
  await expect.poll(titles).toContain('Water the third fern');
});

test('keeps settled suggestions away, and reports a suggestion that has changed before it was accepted', async () => {
  await say('I will feed the cat.');
  await say('I will feed the dog.');
  await store().loadSuggestions();
  await expect.poll(titles).toEqual(expect.arrayContaining(['Feed the cat', 'Feed the dog']));
  const [cat, dog] = ['Feed the cat', 'Feed the dog'].map((title) =>
    listed().find(({ todo }) => todo?.title === title),
  );
  await store().loadTodos({ status: 'pending' });

  // An outdated etag makes the service skip the dog while it accepts the cat. "stale_etag" does
  // not close a suggestion, so the dog can still be dismissed below.
  const stale = { ...dog!, etag: '0' };
  const { accepted, skipped } = await store().acceptSuggestions([cat!, stale]);
  expect(accepted.map(({ todo }) => todo?.title)).toEqual(['Feed the cat']);
  expect(skipped).toEqual({ [dog!.suggestion_id]: 'stale_etag' });
  const { ids } = store().todoViews[todoViewKey({ status: 'pending' })]!;
  expect(ids).toContain(accepted[0]!.todo!.todo_id);

  await store().dismissSuggestion(dog!);
  await store().refreshSuggestions();
  // Both ways of asking the service again must leave the two out: the search for new suggestions
  // and a load from the first page.
  await store().loadSuggestions(undefined, { reset: true });
  expect(titles()).not.toContain('Feed the cat');
  expect(titles()).not.toContain('Feed the dog');
  // The store holds back only suggestions that are busy, so this one is sent, and the reason comes
  // from the service.
  expect((await store().acceptSuggestions([dog!])).skipped).toEqual({
    [dog!.suggestion_id]: 'dismissed',
  });
});

test('does not ask for voice samples again after accepting the suggestion has failed', async () => {
  // The voice must be the user's own and have an occurrence, or no samples would be requested.
  const voice = testSuggestion({
    kind: 'voiceprint',
    voiceprint: {
      suggested_display_name: 'Agnes',
      speaker_subject: 'self',
      occurrences: [{ moment_id: 4, speaker_id: '2', speaking_ms: 9000, segment_count: 2 }],
    },
  });
  const asking = () => useVoiceprintEnrollmentPrompt.getState().prompt;
  await service.script('POST /suggestions:accept', { status: 503 });
  // Not awaited here, because the promise waits for the prompt that is closed below.
  const accepted = store().acceptSuggestions([voice]);
  await expect.poll(asking).toBeDefined();
  closeVoiceprintEnrollmentPrompt(asking()!.id, { voiceprint: {} as never, flowId: 'spoken' });
  await expect(accepted).rejects.toThrow();
  // Nobody closes a prompt this time, so this call would hang if the store asked for samples
  // again. The suggestion and its missing override are the same as before, so the finished
  // enrollment is found.
  await store().acceptSuggestions([voice]);
  const { body } = (await service.requests()).findLast(({ call }) => call.endsWith(':accept'))!;
  expect(body).toMatchObject({ items: [{ enrollmentFlowId: 'spoken' }] });
});

test('loads a todo that another device has changed, so that the second attempt to change it succeeds', async () => {
  const todo = await store().createTodo({ title: 'Mow' });
  await todosApi.updateTodo(todo.todo_id, { title: 'Mow the lawn' }, todo.etag);
  const complete = () => store().updateTodo(todo, { status: 'completed' });
  await expect(complete()).rejects.toMatchObject({ response: { status: 409 } });
  expect(store().todos[todo.todo_id]?.title).toBe('Mow the lawn');
  expect(await complete()).toMatchObject({ status: 'completed', title: 'Mow the lawn' });
  expect(store().busyTodoIds).toEqual([]);
});

test('treats a todo as completed if another device has completed it at the same time', async () => {
  const todo = await store().createTodo({ title: 'Mow' });
  await todosApi.updateTodo(todo.todo_id, { ...todo, status: 'completed' }, todo.etag);
  expect(await store().updateTodo(todo, { status: 'completed' })).toMatchObject({
    status: 'completed',
  });
});

test('removes a todo that another device has deleted when the user changes or deletes it', async () => {
  const [mow, rake] = [
    await store().createTodo({ title: 'Mow' }),
    await store().createTodo({ title: 'Rake' }),
  ];
  await todosApi.deleteTodo(mow.todo_id, mow.etag);
  await todosApi.deleteTodo(rake.todo_id, rake.etag);
  await expect(store().updateTodo(mow, { status: 'completed' })).rejects.toThrow();
  await store().deleteTodo(rake);
  expect(store().todos).toEqual({});
});

test('keeps changes of todos that were made while their list was loading', async () => {
  const old = await store().createTodo({ title: 'Old' });
  const done = await store().createTodo({ title: 'Done' });
  const pending = { status: 'pending' } as const;
  const todos = [old, done].map(({ todo_id, title }) => ({ todoId: todo_id, content: { title } }));
  await service.script('GET /todos', { held: true, status: 200, body: { todos } });
  const loading = store().loadTodos(pending);
  // The request must have arrived before the changes are made, or they would not fall within the
  // load.
  await expect.poll(() => asked('GET /todos')).toBe(1);
  await store().deleteTodo(old);
  await store().updateTodo(done, { status: 'completed' });
  const made = await store().createTodo({ title: 'New' });
  await service.release();
  await loading;
  // "Old" was deleted and "Done" is no longer pending, so the late answer must bring back neither,
  // nor push out "New".
  expect(store().todoViews[todoViewKey(pending)]!.ids).toEqual([made.todo_id]);
  expect(store().todos[done.todo_id]!.status).toBe('completed');
});

test('shows a todo that was created after the service had read the list, but before the response arrived', async () => {
  const oldAnswer = { held: true, status: 200, body: { todos: [] } };
  await service.script('GET /todos', oldAnswer);
  const loading = store().loadTodos();
  await expect.poll(() => asked('GET /todos')).toBe(1);
  const { todo_id } = await todosApi.createTodo({ title: 'Confirmed' });
  await store().refreshTodos();
  await service.release();
  await loading;
  // The held answer is empty, so the id can only come from the second request.
  expect(store().todoViews[todoViewKey()]!.ids).toContain(todo_id);
  expect(await asked('GET /todos')).toBe(2);
});

test("finds changes by other devices when it reloads todos, and keeps the user's changes during the reload", async () => {
  const pending = { status: 'pending' } as const;
  const [mine, theirs] = [
    await store().createTodo({ title: 'Mine' }),
    await store().createTodo({ title: 'Theirs' }),
  ];
  await store().loadTodos(pending);
  await todosApi.deleteTodo(theirs.todo_id, theirs.etag);
  await service.hold('GET /todos');
  // Not awaited yet, because the user's change has to be made before the held answer is released.
  const look = store().refreshTodos();
  await store().updateTodo(mine, { title: 'Still mine' });
  await service.release();
  await look;
  const { ids } = store().todoViews[todoViewKey(pending)]!;
  expect(ids).toContain(mine.todo_id);
  expect(ids).not.toContain(theirs.todo_id);
});

test('reloads as many todos as the user had loaded', async () => {
  const pending = { status: 'pending' } as const;
  for (const title of ['One', 'Two', 'Three']) await store().createTodo({ title });
  await store().loadTodos(pending, { limit: 1 });
  await store().loadMoreTodos(pending, 1);
  const { ids } = store().todoViews[todoViewKey(pending)]!;
  expect(ids).toHaveLength(2);
  await store().refreshTodos();
  expect(store().todoViews[todoViewKey(pending)]!.ids).toEqual(ids);
});

test('clears the error of a failed next page when a reload succeeds', async () => {
  const pageInfo = { hasMore: true, nextPageToken: 'next' };
  await service.script('GET /todos', { status: 200, body: { todos: [], pageInfo } });
  await store().loadTodos();
  await service.script('GET /todos', { status: 403 });
  // Does not throw when the page is refused. The failure is kept in the list's view.
  await store().loadMoreTodos();
  expect(store().todoViews[todoViewKey()]?.error).toBeDefined();
  await store().refreshTodos();
  expect(store().todoViews[todoViewKey()]?.error).toBeUndefined();
});

test('ends a list if the service returns the same page token again', async () => {
  const page = { todos: [], pageInfo: { nextPageToken: 'again' } };
  // The second answer names the token it was requested with. Following it would fetch the same
  // page without end.
  await service.script('GET /todos', { status: 200, body: page }, 2);
  await store().loadTodos();
  await store().loadMoreTodos();
  expect(store().todoViews[todoViewKey()]?.nextPageToken).toBe('');
});

test('reloads only the given list of todos', async () => {
  const pending = { status: 'pending' } as const;
  await store().loadTodos(pending);
  await store().loadTodos();
  await store().refreshTodos(pending);
  // Two first loads and one reload. Reloading both lists would make four.
  expect(await asked('GET /todos')).toBe(3);
});
