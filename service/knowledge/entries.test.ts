/*
 * Sends requests to one running service that both tests share, and checks how knowledge is
 * searched and what remains of it after its creator's account is deleted.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

// The first case has all its words in the title. In the second, “saturday” and “closed” aren't in
// the title, so the content must be searched too, and the order of words doesn't matter. In the
// third, one unknown word is enough to find nothing.
test.each([
  ['tool library hours', ['Opening hours of the tool library']],
  ['saturday closed opening', ['Opening hours of the tool library']],
  ['tool library zebra', []],
])('searches the organization’s knowledge for “%s” and finds %j', async (query, titles) => {
  const { body } = await client.ask(`GET /enterprise/knowledge?query=${encodeURIComponent(query)}`);
  const { entries = [] } = body as { entries?: { title: string }[] };
  expect(entries.map(({ title }) => title)).toEqual(titles);
});

test('keeps shared entries of a deleted user and lets others edit them, but deletes private entries', async () => {
  const { accessToken } = await client.signIn('new@example.com');
  const add = (title: string, visibility: string) =>
    client.ask(
      'POST /enterprise/knowledge',
      { title, content: 'Hooks', sourceType: 'KNOWLEDGE_SOURCE_TYPE_MANUAL', visibility },
      accessToken,
    );
  await add('Harbour', 'KNOWLEDGE_VISIBILITY_ORGANIZATION');
  await add('Harbour diary', 'KNOWLEDGE_VISIBILITY_PRIVATE');
  await client.ask('DELETE /users/me', undefined, accessToken);
  await client.restart();
  const { body } = await client.ask('GET /enterprise/knowledge?query=harbour');
  const [entry, ...others] = body.entries as { id: string; title: string; etag: string }[];
  expect([entry!.title, others]).toEqual(['Harbour', []]);
  // The etag must be the one just read, because the service compares it with the stored entry
  // before it accepts the change.
  const change = { ...entry, content: 'Hooks and nets', expectedEtag: entry!.etag };
  expect((await client.ask(`PUT /enterprise/knowledge/${entry!.id}`, change)).status).toBe(200);
});
