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
