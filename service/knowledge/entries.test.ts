import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

test.each([
  ['tool library hours', ['Opening hours of the tool library']],
  ['saturday closed opening', ['Opening hours of the tool library']],
  ['tool library zebra', []],
])('whoever looks for “%s” in what the organisation knows finds %j', async (query, titles) => {
  const { body } = await client.ask(`GET /enterprise/knowledge?query=${encodeURIComponent(query)}`);
  const { entries = [] } = body as { entries?: { title: string }[] };
  expect(entries.map(({ title }) => title)).toEqual(titles);
});
