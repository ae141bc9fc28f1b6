import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
const titles = ['Réserves of the Nordic bank', '会議の予定', 'Bridge “A1”', 'Ships AND bridges'];

async function found(query: string) {
  const { body } = await client.ask(`GET /moments?query=${encodeURIComponent(query)}`);
  return ((body.moments ?? []) as { title: string }[]).map(({ title }) => title);
}

beforeAll(async () => {
  await client.start();
  for (const title of titles) await client.ask('POST /moments', { title });
});
afterAll(() => client.stop());

test.each([
  ['reserve', [titles[0]]],
  ['nord bank', [titles[0]]],
  ['予定', [titles[1]]],
  ['bridge', [titles[3], titles[2]]],
  ['ship "bridge', [titles[3]]],
  ['" *', []],
  ['…', []],
])('“%s” finds %j', async (query, expected) => {
  expect((await found(query)).toSorted()).toEqual(expected.toSorted());
});

test('what is changed, deleted or damaged meanwhile is found as it is now', async () => {
  const { moment } = (await client.ask('POST /moments', { title: 'A zebra' })).body;
  const { id } = moment as { id: string };
  expect(await found('zebra')).toEqual(['A zebra']);
  await client.ask(`PATCH /moments/${id}`, { title: 'A giraffe' });
  expect([await found('zebra'), await found('giraffe')]).toEqual([[], ['A giraffe']]);
  await client.restart(() => writeFileSync(join(client.folder, 'search.db'), 'x'.repeat(5000)));
  expect(await found('giraffe')).toEqual(['A giraffe']);
  await client.ask(`DELETE /moments/${id}`);
  expect(await found('giraffe')).toEqual([]);
});
