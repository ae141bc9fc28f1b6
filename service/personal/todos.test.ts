/*
 * Checks over HTTP the order in which to-dos are listed, and that the ids of those without a due
 * date sort the same way.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

test('lists to-dos with a due date first, and then the newest', async () => {
  const { accessToken } = await client.signIn('new@example.com');
  // Creating and listing use the same token, so that both concern the same user.
  const ask = (call: string, body?: object) => client.ask(call, body, accessToken);
  for (const content of [
    { title: 'First' },
    { title: 'Later', dueAt: '2030-01-02T09:00:00Z' },
    { title: 'Second' },
    { title: 'Soon', dueAt: '2030-01-01T09:00:00Z' },
    { title: 'Last' },
  ])
    await ask('POST /todos', { content });
  const { todos } = (await ask('GET /todos')).body as {
    todos: { todoId: string; content: { title: string } }[];
  };
  const titles = todos.map(({ content }) => content.title);
  // 'Soon' is due a day before 'Later', although it was created after it. The other three come in
  // reverse order of creation.
  expect(titles).toEqual(['Soon', 'Later', 'Last', 'Second', 'First']);
  // Clients sort to-dos without a due date by their ids.
  const ids = todos.slice(2).map(({ todoId }) => todoId);
  expect(ids.toSorted()).toEqual(ids);
});
