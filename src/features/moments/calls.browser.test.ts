/*
 * Runs the API clients against a test service and checks both directions: what they send and how
 * they read the replies. Some tests sign in and work with data that the service keeps, so their
 * steps build on each other and their order matters. Others script a reply for one call and then
 * look at the recorded requests. Several tests repeat a change with an outdated revision and
 * expect status 409, which shows that the revision really reaches the service.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import { summaryDocumentsApi } from '#features/summary/documents/api.ts';
import { knowledgeFoldersApi } from '#features/knowledge/api.ts';
import { momentProcessingApi } from './processing/api.ts';
import { inlineEditsApi } from '#features/summary/inlineEdits/api.ts';
import { exportsApi } from '#features/summary/export/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';

// Tests share one service, and some compare its complete list of requests, so nothing may remain
// from the test before.
beforeEach(() => service.reset());

test('finds, reads, changes and deletes a recorded conversation', async () => {
  storeTokens(await service.signIn());
  const { moments, has_more } = await momentsApi.listMoments({ query: 'tides' });
  expect([moments.length, has_more]).toEqual([1, false]);
  // The length was checked just above, so the cast merely tells TypeScript that the first element
  // exists.
  const [{ id, summary_run_id: runId = '' }] = moments as [(typeof moments)[0]];

  const detail = await momentsApi.getMoment(id, [
    'document',
    'transcript',
    'recording_url',
    'speaker_map',
  ]);
  const { summary_document: document, recording, transcript_text: text } = detail;
  expect(detail).toMatchObject({ moment: { status: 'done', type: 'conversation' }, warnings: [] });
  expect(text).toMatch(/^Ruth: Good evening\./);
  expect(document!.sections.some(({ kind }) => kind === 'unknown')).toBe(false);
  // Asks for the first four bytes. Status 206 shows that the recording can be fetched in parts,
  // where 200 would mean that the range was ignored.
  expect((await fetch(recording!.download_url, { headers: { Range: 'bytes=0-3' } })).status).toBe(
    206,
  );

  const transcript = (await transcriptsApi.getMomentTranscript(id))!;
  expect(transcript.segments[0]).toMatchObject({
    speaker_display_name: 'Ruth',
    duration_ms: expect.any(Number),
  });
  // Both edits travel in one request: the second segment is deleted and a new one is put after the
  // first. The new text therefore takes the place at index 1.
  const edited = await transcriptsApi.updateMomentTranscript(
    id,
    [
      { kind: 'delete', segment_id: transcript.segments[1]!.segment_id },
      { kind: 'upsert', text: 'New', after_segment_id: transcript.segments[0]!.segment_id },
    ],
    transcript.revision,
  );
  expect(edited.segments[1]).toMatchObject({ text: 'New', origin: 'user_edited' });

  const speakers = await speakerMapApi.getSpeakerMap(runId);
  // The map carries the revision as a string, but the document carries it as a number.
  expect(speakers).toMatchObject({ document_revision: String(document!.revision) });
  const others = speakers.speakers.map((each) =>
    each.display_name === 'Ruth' ? { ...each, display_name: 'Captain' } : each,
  );
  // The last argument is the map as it was read, before any change. A second call sends the same
  // outdated state again, so it must fail with a conflict.
  const rename = () => speakerMapApi.updateSpeakerMap(runId, others, [], undefined, speakers);
  expect((await rename()).speaker_map_revision).toBe('2');
  // The transcript is read again, because the new name has to appear there and not just in the
  // speaker map.
  expect((await transcriptsApi.getMomentTranscript(id))!.segments[0]!.speaker_display_name).toBe(
    'Captain',
  );
  await expect(rename()).rejects.toMatchObject({ response: { status: 409 } });

  // The edit was made through the moment, but the text of the run has to show it too.
  expect(await summaryRunsApi.getTranscriptText(runId)).toContain('New');
  expect(await summaryRunsApi.getSummaryRun(runId)).toMatchObject({ status: 'completed' });
  expect(await summaryDocumentsApi.getSummaryDocument(document!.document_id)).toMatchObject({
    title: document!.title,
    speaker_names: { 'speaker-1': 'Captain' },
  });

  const section = document!.sections[0]!;
  // This revision was read before the transcript edit and the rename. The update is still expected
  // to succeed, so neither of them may outdate it.
  const update = {
    document_id: document!.document_id,
    template_id: section.id,
    template: { ...section.template_json, title: 'Mine' },
    expected_document_revision: document!.revision,
  };
  const saved = await summaryDocumentsApi.updateDocumentTemplate(update);
  expect(saved.template).toMatchObject({ id: section.id, title: 'Mine', origin: 'user_edited' });
  // The same request again: the first save has made its expected revision outdated.
  await expect(summaryDocumentsApi.updateDocumentTemplate(update)).rejects.toMatchObject({
    response: { status: 409 },
  });

  await momentsApi.deleteMoment(id);
  // Reading the moment again proves the deletion, as the delete call itself returns nothing that
  // is checked here.
  await expect(momentsApi.getMoment(id)).rejects.toMatchObject({ response: { status: 404 } });
});

test('creates a moment in a folder and keeps the trace id of the request', async () => {
  storeTokens(await service.signIn('new@example.com'));
  const folder = await knowledgeFoldersApi.createKnowledgeFolder('Ideas');
  const made = await momentsApi.createMoment({
    title: 'Thought',
    sources: [{ type: 'text', text: 'Tea first' }],
    knowledge: { folder_id: folder.id, tags: ['tea'] },
  });
  // A trace id is 16 bytes, written as 32 hexadecimal digits.
  expect(made.request_trace_id).toMatch(/^[\da-f]{32}$/);
  const { moments } = await momentsApi.listMoments({ knowledge_only: true, folder_id: folder.id });
  // Compares whole moments, so the list must also return the trace id of the request that created
  // the moment.
  expect(moments).toEqual([made]);
  expect(made.knowledge).toEqual({ folder_id: folder.id, folder_name: 'Ideas', tags: ['tea'] });
  // Creating the moment raises the count of the folder to 1 and leaves its other fields as they
  // were.
  expect(await knowledgeFoldersApi.listKnowledgeFolders()).toEqual([
    { ...folder, moment_count: 1 },
  ]);
});

test('reports a transcript file that could not be loaded', async () => {
  const detail = { moment: { id: '7' } };
  // Nothing is expected to listen on port 1, so the download fails at the connection.
  const file = { downloadUrl: 'http://localhost:1/', contentType: 'text/plain' };
  const body = { detail, transcript: file, liveSummary: file };
  // The reply is needed twice, once for each `getMoment` below.
  await service.script('GET /moments/7', { status: 200, body }, 2);
  // Failed downloads don't reject the call. Both texts become null, and the transcript also gets a
  // flag that tells a failed download from a missing transcript.
  expect(await momentsApi.getMoment(7, ['transcript', 'live_summary'])).toMatchObject({
    transcript_text: null,
    transcript_load_failed: true,
    live_summary_markdown: null,
  });
  // Without includes the transcript wasn't asked for, so there is no failure to report, although
  // the reply still names the file.
  expect(await momentsApi.getMoment(7)).not.toHaveProperty('transcript_load_failed');
});

/**
 * Matches a generated idempotency key in the form of a UUID: 36 hexadecimal digits and hyphens.
 * Rows that pass their own key, such as `k`, expect exactly that one.
 */
const key = { key: expect.stringMatching(/^[\da-f-]{36}$/) };

// A row holds the call, the client method that makes it, the scripted reply and the expected part
// of the request. The replies contain just enough for the client to read them. In the second row,
// seven languages go in and the recorded query holds `e`, the fifth. Numeric ids and revisions are
// expected as strings, and short values such as `completed` as the long names of the service.
test.each<[string, () => Promise<unknown>, object, object]>([
  [
    'GET /moments',
    () => momentsApi.listMoments(),
    {},
    { query: { 'page.offset': '0', 'page.limit': '50' } },
  ],
  [
    'GET /moments/7',
    () => momentsApi.getMoment(7, ['transcript'], [...'abcdefg']),
    { detail: { moment: { id: '7' } } },
    { query: { includes: 'MOMENT_INCLUDE_TRANSCRIPT', languages: 'e' } },
  ],
  [
    'POST /moments',
    () => momentsApi.createMoment({ title: 't', time_zone: 'UTC', knowledge: {} }),
    { moment: { id: '7' } },
    {
      body: {
        title: 't',
        type: 'MOMENT_TYPE_NOTE',
        duration_sec: 0,
        time_zone: 'UTC',
        idempotency: key,
        sources: [],
        knowledge: { folder_id: '0', tags: [] },
      },
    },
  ],
  [
    'POST /moments/7/sources',
    () => momentsApi.addMomentSource(7, { type: 'audio', asset_id: 8 }, 'k'),
    { source: {} },
    { body: { idempotency: { key: 'k' }, source: { type: 'SOURCE_TYPE_AUDIO', asset_id: '8' } } },
  ],
  [
    'GET /summary/runs',
    () => summaryRunsApi.listSummaryRuns(),
    {},
    { query: { 'page.limit': '50' } },
  ],
  [
    'GET /summary/runs',
    () =>
      summaryRunsApi.listSummaryRuns({
        status: 'failed',
        session_id: 's',
        page_token: 'p',
        limit: 5,
      }),
    {},
    {
      query: {
        status: 'RUN_STATUS_FAILED',
        sessionId: 's',
        'page.limit': '5',
        'page.page_token': 'p',
      },
    },
  ],
  [
    'PATCH /summary/documents/d/templates/t/tasks/k',
    () => summaryDocumentsApi.updateSummaryTask('d', 't', 'k', { status: 'completed' }, 4),
    { task: { taskId: 'k' } },
    {
      body: expect.objectContaining({
        patch: { status: 'TASK_STATUS_COMPLETED' },
        updateMask: 'status',
        expectedDocumentRevision: '4',
      }),
    },
  ],
  [
    'DELETE /summary/documents/d/templates/t',
    () => summaryDocumentsApi.deleteDocumentTemplate('d', 't', 4),
    {},
    {
      query: {
        documentId: 'd',
        templateId: 't',
        'idempotency[key]': key.key,
        expectedDocumentRevision: '4',
      },
    },
  ],
  [
    'PATCH /summary/runs/r/speaker-map',
    () =>
      speakerMapApi.updateSpeakerMap(
        'r',
        [{ speaker_id: 's', display_name: 'Ann', subject: 'self' }],
        ['s'],
        'k',
      ),
    { speaker_map_revision: '8', document_revision: '2' },
    {
      body: {
        runId: 'r',
        speakers: [{ speakerId: 's', displayName: 'Ann', subject: 'SPEAKER_SUBJECT_SELF' }],
        idempotency: { key: 'k' },
        confirmedSpeakerIds: ['s'],
        confirmedSpeakers: { speakerIds: ['s'] },
      },
    },
  ],
])('%s is sent with the expected query and body', async (call, ask, reply, request) => {
  await service.script(call, { status: 200, body: reply });
  await ask();
  // The list must have exactly one entry, so an additional request would fail the test as well.
  expect(await service.requests()).toEqual([expect.objectContaining({ call, ...request })]);
});

test('summarises a note and shortens the summary on request', async () => {
  storeTokens(await service.signIn());
  // Three lines, which the first summary is expected to turn into three items and the concise one
  // into two.
  const text = 'Agnes has tea.\nWe need milk.\nAnd cake.';
  const sources = [{ type: 'text', text } as const];
  const { id } = await momentsApi.createMoment({ title: 'Tea', sources });
  const { run_id } = await momentProcessingApi.processMoment(id);
  // Waits for the run to complete before it reads the document, because processing goes on after
  // the request returns. The result is the number of items in the first group, or `false` if the
  // first section is of another kind, which then fails the comparison with a number.
  const linesOfSummary = async () => {
    await expect
      .poll(async () => (await summaryRunsApi.getSummaryRun(run_id)).status)
      .toBe('completed');
    const { summary_document: document } = await momentsApi.getMoment(id, ['document']);
    const [section] = document!.sections;
    return section?.kind === 'full_content' && section.groups[0]!.items.length;
  };
  expect(await linesOfSummary()).toBe(3);

  const { revision, segments } = (await transcriptsApi.getMomentTranscript(id))!;
  // A revision that is one too low stands for a transcript that has changed since it was read.
  await expect(momentProcessingApi.regenerateMomentSummary(id, revision - 1)).rejects.toMatchObject(
    {
      response: { status: 409 },
    },
  );
  // Polling the same `run_id` again works only if the new summary belongs to the same run.
  await momentProcessingApi.regenerateMomentSummary(id, revision, 'concise');
  expect(await linesOfSummary()).toBe(2);

  // The range of offset 0 and length 5 fits the name `Agnes`, with which the note begins.
  const proposal = await inlineEditsApi.generateInlineEdit({
    target: {
      kind: 'transcript',
      run_id,
      segment_id: segments[0]!.segment_id,
      expected_transcript_revision: revision,
    },
    source_text: segments[0]!.text,
    start_offset: 0,
    length: 5,
    instruction: 'Leave out the name',
  });
  // The replacement is matched loosely because the service answers with a notice instead of an
  // edit when it has no language model. The hash is SHA-256, so 64 hexadecimal digits.
  expect(proposal).toEqual({
    replacement_text: expect.stringContaining('No language model'),
    source_sha256: expect.stringMatching(/^[\da-f]{64}$/),
    warnings: [],
  });
});

// The patterns match how the files begin. A docx file is a ZIP archive and starts with `PK`. A PNG
// starts with the byte 0x89, which isn't valid UTF-8, so decoding it as text gives the replacement
// character U+FFFD before `PNG`.
test.each([
  ['summary', 'markdown', /^# .+\n\n.*\d{4}.*\n\n./],
  ['transcript', 'markdown', /^# .+\n\n## .+\n\n\*\*\w+ · 0:00\*\*\n\n/],
  ['summary', 'docx', /^PK/],
  ['transcript', 'long_image', /^\ufffdPNG/],
  ['summary', 'pdf', /^%PDF/],
  ['audio', 'source_media', /^RIFF/],
] as const)(
  'exports the %s of a conversation as a file',
  async (content_type, format, beginning) => {
    storeTokens(await service.signIn());
    const [moment] = (await momentsApi.listMoments({ query: 'workshop' })).moments;
    const wanted = { moment_id: moment!.id, content_type, format };
    // The key differs from row to row, for example `summarydocx` and `summarypdf`, so no export
    // can be taken for a repetition of another.
    const made = await exportsApi.createExport({
      ...wanted,
      idempotency_key: content_type + format,
    });
    const { artifact, download_url } = await exportsApi.getExportDownload(made.export_id);
    expect(artifact).toEqual(made);
    const file = await (await fetch(download_url)).blob();
    // The announced size is compared with the bytes that really arrive.
    expect(file.size).toBe(made.size_bytes);
    // The first 200 bytes are enough for the patterns, so a large file needn't be decoded as a
    // whole.
    expect(await file.slice(0, 200).text()).toMatch(beginning);
  },
);

test('summarises lines that a program sends', async () => {
  storeTokens(await service.signIn());
  const { run_id } = await summaryRunsApi.createSummaryRun({
    realtime: { sessionId: 's' },
    title: 'Tea',
  });
  await summaryRunsApi.sendSummaryRealtimeEvent(run_id, { final: { text: 'I will bring cake.' } });
  expect(await summaryRunsApi.completeSummaryRun(run_id)).toMatchObject({ status: 'completed' });
  // A completed run can't be cancelled any more, and the service reports this as a conflict.
  await expect(summaryRunsApi.cancelSummaryRun(run_id)).rejects.toMatchObject({
    response: { status: 409 },
  });
  // The list is filtered by the session id given at creation, so this also shows that the nested
  // `realtime` field arrived.
  expect((await summaryRunsApi.listSummaryRuns({ session_id: 's' })).items).toHaveLength(1);
});

test('rejects a misspelt field before sending the request', async () => {
  // The error has to name the unknown field, so that the caller can find the mistake.
  await expect(summaryRunsApi.createSummaryRun({ titel: 'x' })).rejects.toThrow('titel');
  // An empty list proves that the client itself rejected the input.
  expect(await service.requests()).toEqual([]);
});

test.each([
  ['http://example.com/a b', 'http://example.com/a%20b'],
  ['ftp://example.com', undefined],
  ['', undefined],
])('encodes or rejects the export URL "%s"', async (downloadUrl, expected) => {
  const artifact = {
    exportId: 'e',
    momentId: '7',
    filename: 'f',
    contentHash: 'h',
    rendererVersion: '1',
  };
  await service.script('GET /exports/e/download', { status: 200, body: { artifact, downloadUrl } });
  // Not awaited yet, because one branch expects a value and the other a rejection.
  const read = exportsApi.getExportDownload('e');
  if (expected) expect((await read).download_url).toBe(expected);
  else await expect(read).rejects.toThrow('Invalid export URL');
});
