import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

interface Document {
  revision: string;
  templates: { templateId: string; title: string; needsReview?: boolean }[];
}

test('a corrected section is to be reviewed in the other languages, until it is saved there', async () => {
  const { moments } = (await client.ask('GET /moments')).body as {
    moments: { title: string; summaryRunId: string }[];
  };
  const { summaryRunId } = moments.find(({ title }) => title === '周六去湿地观鸟')!;
  const run = (await client.ask(`GET /summary/runs/${summaryRunId}`)).body;
  const address = `/summary/documents/${run.documentId}`;
  async function sections() {
    const { body } = await client.ask(`GET ${address}?languages=en`);
    const { document, documents } = body as { document: Document; documents: Document[] };
    return { revision: document.revision, both: [document, documents[0]!].map(firstOf) };
  }
  const firstOf = ({ templates: [section] }: Document) => section!;
  async function save(place: number, language: string) {
    const { revision, both } = await sections();
    const template = both[place]!;
    const change = { template, language, expected_document_revision: revision };
    await client.ask(`PUT ${address}/templates/${template.templateId}`, change);
    return (await sections()).both.map(({ needsReview = false }) => needsReview);
  }
  expect(await save(0, '')).toEqual([false, true]);
  expect(await save(1, 'en')).toEqual([false, false]);
});

test('nobody corrects a summary that is being written anew, which would have nothing of it', async () => {
  const { moments } = (await client.ask('GET /moments')).body as {
    moments: { id: string; transcriptRevision?: string }[];
  };
  const { id, transcriptRevision } = moments.find((moment) => moment.transcriptRevision)!;
  const address = `GET /moments/${id}?includes=MOMENT_INCLUDE_DOCUMENT`;
  async function correct() {
    const { document } = (await client.ask(address)).body as {
      document: Document & { documentId: string };
    };
    const [template] = document.templates;
    return client.ask(
      `PUT /summary/documents/${document.documentId}/templates/${template!.templateId}`,
      { template, expected_document_revision: document.revision },
    );
  }
  await client.ask('POST /__local/hold-processing', {});
  await client.ask(`POST /moments/${id}:regenerate`, {
    expected_transcript_revision: transcriptRevision,
  });
  expect((await correct()).status).toBe(409);
  await client.ask('POST /__local/release', {});
  await expect.poll(async () => (await correct()).status).toBe(200);
});

test('an introduction follows what is corrected in the sections, and comes back with the words', async () => {
  const { moments } = (await client.ask('GET /moments')).body as {
    moments: { id: string; title: string }[];
  };
  const { id } = moments.find(({ title }) => title === 'Moving the workshop to Mill Lane')!;
  const read = async () =>
    (await client.ask(`GET /moments/${id}?includes=MOMENT_INCLUDE_DOCUMENT`)).body;
  interface Answer {
    document: Document & { documentId: string };
    detail: { moment: { summary: string } };
  }
  async function correct(old: string, now: string) {
    const { document } = (await read()) as unknown as Answer;
    const [dates] = document.templates;
    const template = JSON.parse(JSON.stringify(dates).replace(old, now)) as object;
    const change = { template, expected_document_revision: document.revision };
    const address = `/summary/documents/${document.documentId}/templates/${dates!.templateId}`;
    expect(await client.ask(`PUT ${address}`, change)).toMatchObject({ status: 200 });
    return ((await read()) as unknown as Answer).detail.moment.summary;
  }
  const moved = 'The workshop moves between the';
  expect(await correct('20th', '2')).toMatch(`${moved} 2 and the 30th. `);
  expect(await correct('"2"', '"22nd"')).toMatch(`${moved} 22nd and the 30th. `);
  expect(await correct('22nd', '20th')).toMatch(`${moved} 20th and the 30th. `);
});
