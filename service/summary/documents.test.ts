/*
 * Edits summaries through requests to a service and checks what later reads return. One client is
 * started for all tests, so they share its data instead of starting afresh. Most tests read a
 * document for its ids and revision, send a change that names this revision, and read again to see
 * the effect. The revision has to come from a recent read, because the service refuses a change
 * that expects another one.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

interface Document {
  revision: string;
  templates: { templateId: string; title: string; needsReview?: boolean }[];
}

test('marks a corrected section for review in the other languages until it is saved there', async () => {
  const { moments } = (await client.ask('GET /moments')).body as {
    moments: { title: string; summaryRunId: string }[];
  };
  const { summaryRunId } = moments.find(({ title }) => title === '周六去湿地观鸟')!;
  const run = (await client.ask(`GET /summary/runs/${summaryRunId}`)).body;
  const address = `/summary/documents/${run.documentId}`;
  // Reads the original and its English translation in one request. Only one language is requested,
  // so `documents[0]` is the English version. The revision is taken from the original, because
  // changes in either language are checked against that one.
  async function sections() {
    const { body } = await client.ask(`GET ${address}?languages=en`);
    const { document, documents } = body as { document: Document; documents: Document[] };
    return { revision: document.revision, both: [document, documents[0]!].map(firstOf) };
  }
  // `sections` uses this constant above its declaration. That works because `sections` is first
  // called further below, once the constant has its value.
  const firstOf = ({ templates: [section] }: Document) => section!;
  // Saves a section just as it was read, where place 0 is the original and place 1 the English
  // version. Saving is enough to count as a correction, even if no word differs. Returns the
  // review marks of both versions in the same order.
  async function save(place: number, language: string) {
    const { revision, both } = await sections();
    const template = both[place]!;
    const change = { template, language, expected_document_revision: revision };
    await client.ask(`PUT ${address}/templates/${template.templateId}`, change);
    return (await sections()).both.map(({ needsReview = false }) => needsReview);
  }
  // The original carried no mark, so saving it is a correction: its own mark is false and the
  // English one becomes true.
  expect(await save(0, '')).toEqual([false, true]);
  // The English section was marked, so saving it counts as the review. It clears its own mark and
  // does not set one on the original, which would otherwise send the two versions back and forth.
  expect(await save(1, 'en')).toEqual([false, false]);
});

test('refuses changes of a summary while a new one is being written', async () => {
  const { moments } = (await client.ask('GET /moments')).body as {
    moments: { id: string; transcriptRevision?: string }[];
  };
  const { id, transcriptRevision } = moments.find((moment) => moment.transcriptRevision)!;
  const address = `GET /moments/${id}?includes=MOMENT_INCLUDE_DOCUMENT`;
  // Reads the document anew at each call, because the revision and the ids may be different once
  // the new summary is there.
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
  // Without this hold, the new summary could be finished before the first correction is sent, and
  // the conflict would not be seen.
  await client.ask('POST /__local/hold-processing', {});
  await client.ask(`POST /moments/${id}:regenerate`, {
    expected_transcript_revision: transcriptRevision,
  });
  expect((await correct()).status).toBe(409);
  await client.ask('POST /__local/release', {});
  // The release does not wait for the summary, so the correction is repeated until it is accepted.
  await expect.poll(async () => (await correct()).status).toBe(200);
});

test('updates title and introduction of a note when the line that they quote is changed or deleted', async () => {
  const sources = [
    { type: 'SOURCE_TYPE_TEXT', text: 'Dr. Chen pays 500.\nTea is served.\nI will pay.' },
  ];
  const { id } = (await client.ask('POST /moments', { sources })).body.moment as { id: string };
  await client.ask(`POST /moments/${id}/processing-jobs`, {});
  interface Answer {
    document: Document & { documentId: string };
    detail: { moment: { title: string; summary: string; status: string } };
  }
  const read = async () =>
    (await client.ask(`GET /moments/${id}?includes=MOMENT_INCLUDE_DOCUMENT`))
      .body as unknown as Answer;
  await expect.poll(async () => (await read()).detail.moment.status).toBe('MOMENT_STATUS_DONE');
  // Changes the section that is first at that moment, so a second DELETE hits the one that moved
  // up. The revision is sent in the address and in the body, so that the same helper serves both
  // methods.
  async function change(method: string, template = {}) {
    const { documentId, revision, templates } = (await read()).document;
    const section = `/summary/documents/${documentId}/templates/${templates[0]!.templateId}`;
    const address = `${section}?expected_document_revision=${revision}`;
    const request = { template, expected_document_revision: revision };
    expect(await client.ask(`${method} ${address}`, request)).toMatchObject({ status: 200 });
    const { title, summary } = (await read()).detail.moment;
    return [title, summary];
  }
  const notes = (...texts: string[]) => ({
    fullContentTemplate: { sections: [{ items: texts.map((text) => ({ text })) }] },
  });
  // The title follows the changed line without its full stop, and the dot in "Dr." does not end
  // it.
  expect(await change('PUT', notes('Dr. Chen pays 900.', 'Tea is served.', 'I will pay.'))).toEqual(
    ['Dr. Chen pays 900', 'Dr. Chen pays 900.'],
  );
  // The quoted line has moved from first to second place. It still exists, so the quote stays and
  // does not switch to the new first line.
  expect(await change('PUT', notes('Cake, too.', 'Dr. Chen pays 900.'))).toEqual([
    'Dr. Chen pays 900',
    'Dr. Chen pays 900.',
  ]);
  // Now the quoted line is gone, and the first remaining line takes its place.
  expect(await change('PUT', notes('Cake, too.'))).toEqual(['Cake, too', 'Cake, too.']);
  expect(await change('DELETE')).toEqual(['I will pay', 'I will pay.']);
  expect(await change('DELETE')).toEqual(['I will pay', 'I will pay']);
});

test('returns the summary of a link, which has no speakers', async () => {
  const sources = [{ type: 'SOURCE_TYPE_LINK', uri: 'https://a.example', text: 'Tea is served.' }];
  const { id } = (await client.ask('POST /moments', { sources })).body.moment as { id: string };
  await client.ask(`POST /moments/${id}/processing-jobs`, {});
  const read = async () =>
    (await client.ask(`GET /moments/${id}?includes=MOMENT_INCLUDE_DOCUMENT`)).body.document;
  await expect.poll(read).toBeDefined();
  const { documentId } = (await read()) as { documentId: string };
  // Asks for the speaker map on purpose: a missing map must not make the whole request fail.
  const answer = await client.ask(`GET /summary/documents/${documentId}?include_speaker_map=true`);
  expect(answer).toMatchObject({ status: 200, body: { document: { documentId } } });
});

test('lets the user correct the summary of a text that a program has sent', async () => {
  const { ask } = client;
  const { documentId } = (await ask('POST /summary/runs', { text: { text: 'Tea is served.' } }))
    .body;
  const address = `/summary/documents/${String(documentId)}`;
  const read = async () => (await ask(`GET ${address}`)).body.document as Document;
  const { revision, templates } = await read();
  // Copies the whole section, because a PUT replaces it and would lose fields that are left out.
  const template = { ...templates[0]!, title: 'Drinks' };
  const change = { template, expected_document_revision: revision };
  await ask(`PUT ${address}/templates/${template.templateId}`, change);
  expect((await read()).templates[0]).toMatchObject({ title: 'Drinks' });
});
