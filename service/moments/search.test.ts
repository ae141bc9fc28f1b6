/*
 * Tests the search for moments in two ways. Most tests send requests through one shared
 * `TestClient`, so moments added by one test remain for the next, and the words in each test are
 * chosen to match only its own titles. Two tests instead build a `MomentSearch` on a temporary
 * `State`, where they can update the index themselves and make it fail.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { create } from '#schema/runtime.ts';
import { MomentDetailMessageSchema } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { State } from '../core/state.ts';
import { openCollections } from '../collections.ts';
import { TestClient } from '../testClient.ts';
import { MomentSearch } from './search.ts';

const client = new TestClient();
/**
 * The queries below refer to these titles by position, counted from 0, so new titles belong at the
 * end.
 */
const titles = [
  'Réserves of the Nordic bank',
  '会議の予定',
  'Bridge “A1”',
  'Ships AND bridges',
  'Annaさんが2026年のPDFを送る',
  'サーバーとピザ',
  '주간회의 인상',
  'การประชุมวันนี้',
  'Łukasz on the ferry',
  'Kinder\u00adgar\ufffeten',
  '이번 주 간단히',
  '분기 회의',
];

/**
 * Returns titles in the order of the response. A response without `moments` counts as no result.
 */
async function found(query: string) {
  const { body } = await client.ask(`GET /moments?query=${encodeURIComponent(query)}`);
  return ((body.moments ?? []) as { title: string }[]).map(({ title }) => title);
}

beforeAll(async () => {
  await client.start();
  for (const title of titles) await client.ask('POST /moments', { title });
});
afterAll(() => client.stop());

// Several rows guard against matching too much. “주간” finds title 6 but not title 10, where the two
// syllables belong to separate words, and “ビザ” doesn't find “ピザ”, which differs only in a mark.
// Others ignore differences: “분기회의” finds “분기 회의” despite the space, and “ship "bridge” needs both
// words but ignores the quotation mark.
test.each([
  ['reserve', [titles[0]]],
  ['nord bank', [titles[0]]],
  ['予定', [titles[1]]],
  ['bridge', [titles[3], titles[2]]],
  ['ship "bridge', [titles[3]]],
  ['" *', []],
  ['…', []],
  ['pdf anna 2026', [titles[4]]],
  ['サーバー', [titles[5]]],
  ['ビザ', []],
  ['회의', [titles[6], titles[11]]],
  ['분기회의', [titles[11]]],
  ['주간 회의', [titles[6]]],
  ['인사', []],
  ['ประชุม', [titles[7]]],
  ['lukasz', [titles[8]]],
  ['kindergarten', [titles[9]]],
  ['주간', [titles[6]]],
])('the query “%s” finds %j', async (query, expected) => {
  // Both lists are sorted, because the table says which moments are found, not how they rank.
  expect((await found(query)).toSorted()).toEqual(expected.toSorted());
});

test('finds people by their current names, also within Chinese sentences', async () => {
  await client.ask('POST /moments', { title: '昨天王芳说会带咖啡' });
  const { body } = await client.ask('POST /profile/relations', { personName: '王芳' });
  const renamed = { personName: 'Fang', expectedEtag: body.etag };
  await client.ask(`PUT /profile/relations/${String(body.relationId)}`, renamed);
  // The title still has the old name, so “Fang” can find it only through the renamed person.
  expect(await found('Fang')).toEqual(['昨天王芳说会带咖啡']);
});

test('finds people by other names, whether their parts are separated or not', async () => {
  await client.ask('POST /moments', { title: '山田 太郎とピザ' });
  // The alias has no space, but the title has one between the two parts of the name.
  const person = { personName: 'Taro', aliases: ['山田太郎'] };
  await client.ask('POST /profile/relations', person);
  expect(await found('taro')).toEqual(['山田 太郎とピザ']);
});

test('finds changed moments by their new text only, finds no deleted ones, and repairs a damaged index', async () => {
  const { moment } = (await client.ask('POST /moments', { title: 'A zebra' })).body;
  const { id } = moment as { id: string };
  expect(await found('zebra')).toEqual(['A zebra']);
  await client.ask(`PATCH /moments/${id}`, { title: 'A giraffe' });
  expect([await found('zebra'), await found('giraffe')]).toEqual([[], ['A giraffe']]);
  // Replaces the index with 5000 bytes that are no database. The giraffe can be found afterwards
  // only if the index is built again from the stored moments.
  await client.restart(() => writeFileSync(join(client.folder, 'search.db'), 'x'.repeat(5000)));
  expect(await found('giraffe')).toEqual(['A giraffe']);
  await client.ask(`DELETE /moments/${id}`);
  expect(await found('giraffe')).toEqual([]);
});

test('finds all moments that contain a word, even if there are thousands', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vorlane-search-'));
  const state = new State(folder);
  const collections = openCollections(state);
  // A limit of 2000 results or fewer anywhere in the search would make this test fail.
  const count = 2100;
  state.transact(() => {
    for (let id = 1; id <= count; id += 1)
      collections.moments.put(
        1,
        id,
        create(MomentDetailMessageSchema, { moment: { title: 'Tide' } }),
      );
  });
  const search = new MomentSearch(state, collections);
  await search.index.update();
  expect((await search.rank(1, 'tide')).size).toBe(count);
  // The index and the state are closed before their folder is deleted.
  search.index.close();
  state.close();
  rmSync(folder, { recursive: true });
});

test("indexes a user's moments again if the first attempt has failed", async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vorlane-search-'));
  const state = new State(folder);
  const collections = openCollections(state);
  collections.moments.put(1, 1, create(MomentDetailMessageSchema, { moment: { title: 'Tide' } }));
  const search = new MomentSearch(state, collections);
  // Fails only on the first call, so the second update reads the transcripts normally.
  vi.spyOn(collections.transcripts, 'find').mockImplementationOnce(() => {
    throw new Error('The disk is full');
  });
  await expect(search.index.update()).rejects.toThrow('The disk is full');
  // Nothing has changed since the failure, so this finds the moment only if the failed attempt
  // didn't count it as indexed.
  await search.index.update();
  expect((await search.rank(1, 'tide')).size).toBe(1);
  search.index.close();
  state.close();
  rmSync(folder, { recursive: true });
});

test('finds the moments of other users after an account was deleted', async () => {
  const { accessToken } = await client.signIn('new@example.com');
  // Sent with the new user's token, so that this account is deleted and not the one that `found`
  // searches.
  await client.ask('DELETE /users/me', undefined, accessToken);
  expect(await found('reserve')).toEqual([titles[0]]);
});

test('finds edited summaries, the texts of links and the names of files', async () => {
  const { moments } = (await client.ask('GET /moments')).body as {
    moments: { title: string; summaryRunId?: string }[];
  };
  // An edit needs a summary, so this takes a moment that has a run. Without one, the test fails
  // here.
  const { title, summaryRunId } = moments.find((moment) => moment.summaryRunId)!;
  const run = (await client.ask(`GET /summary/runs/${summaryRunId}`)).body;
  const address = `/summary/documents/${run.documentId}`;
  const { document } = (await client.ask(`GET ${address}`)).body as {
    document: { revision: string; templates: { templateId: string }[] };
  };
  const [section] = document.templates;
  await client.ask(`PUT ${address}/templates/${section!.templateId}`, {
    expected_document_revision: document.revision,
    template: {
      title: 'Ask the harbour master',
      todoTemplate: { tasks: [{ title: 'Rent a crane' }] },
    },
  });
  // One query matches the section's title and the other a task within it. Both return the title of
  // the moment, not that of the section.
  expect([await found('harbour master'), await found('crane')]).toEqual([[title], [title]]);

  const asset_id = await client.store(Buffer.from('%PDF'), { filename: 'Lighthouse plan.pdf' });
  await client.ask('POST /moments', {
    title: 'Beside',
    sources: [{ asset_id }, { type: 'SOURCE_TYPE_LINK', uri: 'https://a.example', text: 'Buoys' }],
  });
  // “Beside” contains neither word, so the matches come from the filename and the link's text.
  expect([await found('lighthouse'), await found('buoy')]).toEqual([['Beside'], ['Beside']]);
});
