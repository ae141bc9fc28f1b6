/*
 * Tests shared links against a running service, from the owner's side with `ask` and from the
 * guest's side with `visit` and `follow`. The tests use one client and its data, and several share
 * moment 1, so what one of them changes is there for the next. They cover what guests may see, how
 * later edits reach existing links, and how access ends when a link is changed or revoked.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import {
  SharedRecordingLiveEventSchema,
  StreamShareLiveEventsRequestSchema,
} from '#schema/vorlane/sharing/v1/live_pb.ts';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
const { ask } = client;
const noOne = '';

beforeAll(() => client.start());
afterAll(() => client.stop());

/**
 * Creates a snapshot link to moment 1 unless `about` says otherwise: its members come last and
 * replace the defaults.
 */
async function share(about: object) {
  const { body } = await ask('POST /shares', {
    moment_id: '1',
    content_mode: 'SHARE_CONTENT_MODE_SNAPSHOT',
    ...about,
  });
  return body.token as string;
}
const visit = (token: string, rest = '') => ask(`GET /shares/${token}${rest}`, undefined, noOne);
const follow = (token: string) =>
  client.connect(
    `/ws/shares/${token}/events`,
    'vorlane.v1.share-live-events',
    StreamShareLiveEventsRequestSchema,
    SharedRecordingLiveEventSchema,
    noOne,
  );

test('shows a guest the moment without the data that only its owner may see', async () => {
  const token = await share({});
  expect(token).toHaveLength(24);
  const { body } = await visit(token);
  // Compares the complete list of members, so an additional one makes the test fail even if its
  // name isn't among the words below.
  expect(Object.keys(body).sort()).toEqual([
    'contentMode',
    'createdAt',
    'document',
    'executiveBrief',
    'moment',
    'referralSourceToken',
    'transcript',
  ]);
  // Searching the serialized answer finds these words at any depth, in names as well as in values.
  const response = JSON.stringify(body);
  for (const secret of ['voiceprint', 'relationId', 'personId', 'SELF', '/objects/', 'assetId'])
    expect(response).not.toContain(secret);
  // The link was made without `include_recording`, so there is no recording to get.
  expect((await visit(token, '/recording')).status).toBe(404);
});

test('shows a guest the names that speakers got after the summary was written', async () => {
  const { moment } = (await ask('GET /moments/1')).body.detail as {
    moment: { summaryRunId: string };
  };
  const token = await share({});
  const summary = async () => JSON.stringify((await visit(token)).body.document);
  // Takes the first speaker in the document. The pattern needs `speakerId` directly followed by
  // `displayName`, and the skipped first element is the whole match.
  const [, speaker_id, name] = /"speakerId":"([^"]+)","displayName":"([^"]+)"/.exec(
    await summary(),
  )!;
  const speakers = [{ speaker_id, display_name: 'Zora' }];
  await ask(`PATCH /summary/runs/${moment.summaryRunId}/speaker-map`, { speakers });
  expect(await summary()).toContain('"displayName":"Zora"');
  // Members such as `assigneeDisplayName` must not contain the old name either.
  expect(await summary()).not.toContain(`isplayName":"${name}"`);
});

test('refuses earlier download addresses once the recording is no longer shared or the link is revoked', async () => {
  const token = await share({ include_recording: true });
  const address = async () => (await visit(token, '/recording')).body.downloadUrl as string;
  const play = async (url: string) => (await fetch(url, { method: 'HEAD' })).status;
  const first = await address();
  expect(await play(first)).toBe(200);
  // The address doesn't work without its grant, the part that ties it to the link.
  expect(await play(first.replace(/&Grant=.*/, ''))).toBe(403);

  await ask(`PATCH /shares/${token}`, { include_recording: false });
  // The address was made while the recording was shared, so this shows that the link is checked
  // when the address is used, not only when it is made.
  expect(await play(first)).toBe(403);
  expect((await visit(token, '/recording')).status).toBe(404);
  // Shares the recording again first, since otherwise the refusal after the `DELETE` would prove
  // nothing about revoking.
  await ask(`PATCH /shares/${token}`, { include_recording: true });
  const second = await address();

  await ask(`DELETE /shares/${token}`);
  expect(await play(second)).toBe(403);
  for (const rest of ['', '/recording']) expect((await visit(token, rest)).status).toBe(410);
  // A revoked link stays in the owner's list. It must fill this page of one, ahead of the links to
  // moment 1 from the tests above.
  const { body } = await ask('GET /moments/1/shares?page.limit=1');
  expect(body).toMatchObject({ items: [{ token, revokedAt: expect.any(String) }] });
});

test('ends the connection of guests who follow a recording when the link is revoked', async () => {
  const { body } = await ask('POST /moments', { title: 'Under way' });
  const moment_id = (body.moment as { id: string }).id;
  const token = await share({ moment_id, content_mode: 'SHARE_CONTENT_MODE_FOLLOW_RECORDING' });
  // The members aren't sorted here, so their order counts too. `live` takes the place of the
  // document and transcript.
  expect(Object.keys((await visit(token)).body)).toEqual([
    'createdAt',
    'moment',
    'referralSourceToken',
    'contentMode',
    'live',
  ]);
  const { messages, send, closed } = await follow(token);
  send({ token });
  await expect.poll(() => messages[0]?.event.case).toBe('snapshot');
  await ask(`DELETE /shares/${token}`);
  await expect.poll(() => messages.at(-1)?.event.case).toBe('accessEnded');
  // 1000 is the WebSocket code for a normal end: the guest is told that access ended, and then the
  // connection closes in order.
  expect(await closed).toBe(1000);

  const later = await follow(token);
  later.send({ token });
  // 1008 is the WebSocket code for a breach of policy. A link that was already revoked is refused
  // without a single message.
  expect(await later.closed).toBe(1008);
  expect(later.messages).toEqual([]);
});

test('shows a guest a note as it was written, but no text that was removed since', async () => {
  // A table needs its rows together, so the guest must get this note as one segment.
  const text = 'Bo earns 500.\n| Tea | 2 |\n| - | - |';
  const sources = [{ type: 'SOURCE_TYPE_TEXT', text }];
  const made = (await ask('POST /moments', { sources })).body.moment as { id: string };
  const path = `/moments/${made.id}`;
  await ask(`POST ${path}/processing-jobs`, {});
  const read = async () =>
    (await ask(`GET ${path}?includes=MOMENT_INCLUDE_DOCUMENT`)).body as {
      detail: { moment: { status: string } };
      document: { documentId: string; revision: string; templates: [{ templateId: string }] };
    };
  // Processing goes on after the request returns, so wait for the result.
  await expect.poll(async () => (await read()).detail.moment.status).toBe('MOMENT_STATUS_DONE');
  const token = await share({ moment_id: made.id });
  expect((await visit(token)).body.transcript).toMatchObject({ segments: [{ text }] });
  const { job } = (await ask(`POST /shares/${token}/invite-jobs`, {})).body;
  const { jobId } = job as { jobId: string };
  const invitation = async () => (await ask(`GET /share-invite-jobs/${jobId}`)).body.result;
  await expect.poll(invitation).toEqual({ inviteText: 'Bo earns 500.' });

  const { transcript } = (await ask(`GET ${path}/transcript`)).body as {
    transcript: { revision: string; segments: [{ segmentId: string }] };
  };
  const upsert = { segment_id: transcript.segments[0].segmentId, text: 'Bo earns more.' };
  const expected_transcript_revision = transcript.revision;
  await ask(`PATCH ${path}/transcript`, { edits: [{ upsert }], expected_transcript_revision });
  await ask(`PATCH ${path}`, { title: 'Wages' });
  // Reads the document again, because the change below names the revision it is based on.
  const { documentId, revision, templates } = (await read()).document;
  const [section] = templates;
  const reworded = JSON.stringify(section).replace('"text":"Bo earns 500."', '"text":"More"');
  await ask(`PUT /summary/documents/${documentId}/templates/${section.templateId}`, {
    expected_document_revision: revision,
    template: JSON.parse(reworded),
  });
  // The owner's document still contains the old sentence. Only because of that does its absence
  // from the guest's answer show that it is removed on the way out.
  expect(JSON.stringify((await read()).document)).toContain('Bo earns 500.');
  const { body } = await visit(token);
  expect(JSON.stringify(body)).not.toContain('earns 500');
  expect(body).toMatchObject({
    inviteText: 'Bo earns more.',
    moment: { title: 'Wages', summary: 'Bo earns more.' },
    document: { title: 'Wages' },
  });
  // The summary for guests still has to point to the edited segment by its id.
  const { segmentId } = transcript.segments[0];
  expect(JSON.stringify(body.document)).toContain(
    `"sources":[{"transcriptRange":{"segmentId":"${segmentId}"`,
  );
  expect((await ask(`GET ${path}/shares`)).body.items).toMatchObject([
    { inviteText: 'Bo earns more.' },
  ]);
});

test('shares and exports the corrected version of a section, even if it is in another language', async () => {
  const { moments } = (await ask('GET /moments')).body as {
    moments: { id: string; title: string }[];
  };
  const { id } = moments.find(({ title }) => title === '周六去湿地观鸟')!;
  const { document } = (await ask(`GET /moments/${id}?includes=MOMENT_INCLUDE_DOCUMENT`)).body as {
    document: { documentId: string; revision: string; templates: [{ templateId: string }] };
  };
  const token = await share({ moment_id: id });
  const [section] = document.templates;
  // Stores the section as English, though the title of the moment is Chinese. Both the guest's
  // page and the export must use this version.
  await ask(`PUT /summary/documents/${document.documentId}/templates/${section.templateId}`, {
    expected_document_revision: document.revision,
    language: 'en',
    template: { ...section, title: 'Herons' },
  });
  expect(JSON.stringify((await visit(token)).body.document)).toContain('Herons');
  const kind = { content_type: 'EXPORT_CONTENT_TYPE_SUMMARY', format: 'EXPORT_FORMAT_MARKDOWN' };
  const { artifact } = (await ask('POST /exports', { moment_id: id, ...kind })).body;
  const { exportId } = artifact as { exportId: string };
  const { downloadUrl } = (await ask(`GET /exports/${exportId}/download`)).body;
  expect(await (await fetch(downloadUrl as string)).text()).toContain('Herons');
});
