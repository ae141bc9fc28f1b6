/*
 * Tests recordings and dictation from outside, through the calls and sockets that a device or a
 * page uses. One service runs for all tests, so recordings that a test leaves open are still there
 * in later ones. A test recorder sends sound written as a pattern, where each character is a frame
 * of 200 ms, 'x' is speech and '.' is silence. Most results arrive asynchronously, so the tests
 * poll for them, often for the sequence of the last stored frame, before they go on. Some tests
 * restart the service or move the clock to show what survives.
 */
import { createHash } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import {
  RunEventSchema,
  StreamRunEventsRequestSchema,
} from '#schema/agent/summary/v1/run_events_pb.ts';
import { RunProgressDetail } from '#schema/agent/summary/v1/run_progress_pb.ts';
import {
  StreamMomentRequestSchema,
  StreamMomentResponseSchema,
} from '#schema/vorlane/moment/v1/stream_pb.ts';
import {
  DictationClientMessageSchema,
  DictationServerMessageSchema,
} from '#schema/vorlane/recording/v1/dictation_pb.ts';
import { ObjectStore } from '../core/objectStore.ts';
import { TestClient } from '../testClient.ts';
import { wavHeaderBytes } from '#base/wavHeader.ts';
import { TestRecorder } from './testRecorder.ts';
import { framesOf, sampleRate } from './testSound.ts';

const client = new TestClient();
const { ask } = client;

beforeAll(() => client.start());
afterAll(() => client.stop());

type Socket = Awaited<ReturnType<TestRecorder['connect']>>;

/**
 * Keeps only finished lines. Partial lines arrive as `transcribe` events too, but with another
 * payload, and would make the counts depend on timing.
 */
const linesOf = ({ messages }: Socket) =>
  messages.flatMap(({ event }) =>
    event.case === 'transcribe' && event.value.payload.case === 'segment'
      ? [event.value.payload.value]
      : [],
  );

/** Returns the file that the moment plays, or undefined if there is none. */
async function fileOf(momentId: string) {
  const { recording } = (
    await ask(`GET /moments/${momentId}?includes=MOMENT_INCLUDE_RECORDING_URL`)
  ).body as { recording?: { downloadUrl: string } };
  if (!recording) return undefined;
  return Buffer.from(await (await fetch(recording.downloadUrl)).arrayBuffer());
}

/** Returns the sound of a moment, without the header of its file. */
const soundOf = async (momentId: string) => (await fileOf(momentId))!.subarray(wavHeaderBytes);

test('makes a moment of a recording, despite a pause, a restart of the service and a lost connection', async () => {
  const recorder = new TestRecorder(client, { title: 'Tea' });
  const first = await recorder.connect();
  // Two silent frames put the start of the speech at 400 ms, and four spoken ones its end at 1200
  // ms. The silence after it is what finishes the line. All ten frames together give the 2000 ms
  // that the pause reports below.
  recorder.record('..xxxx....');
  await expect.poll(() => linesOf(first)).toMatchObject([{ startMs: 400n, endMs: 1200n }]);
  await recorder.control('PAUSE');
  expect(await recorder.seal('PAUSE')).toMatchObject({
    snapshot: {
      state: 'RECORDING_STATE_PAUSED',
      watermarks: { durableAudio: { sequence: '10', mediaEndMs: '2000' } },
    },
  });

  // The connection is cut without a closing handshake. A client reports that as 1006, a code that
  // is never sent by the other side.
  await ask('POST /__local/cut');
  expect(await first.closed).toBe(1006);
  await client.restart();
  const { momentId, runId } = await recorder.read();
  // A paused recording has no file to play yet, although ten frames of it are already stored.
  expect(await fileOf(momentId)).toBeUndefined();
  // A wrong capture token is refused with 403. That differs from the 409 below, which a valid
  // device gets for an outdated revision.
  expect((await recorder.attach({ captureToken: 'x' })).status).toBe(403);
  const { snapshot } = await recorder.read();
  // The revision is read once and used for all three requests below. The first of them changes the
  // state, so the other two are based on an old revision on purpose.
  const { stateRevision: expectedStateRevision } = snapshot;
  const granted = await recorder.attach({ expectedStateRevision });
  // A page that has lost the response can repeat its request. Another request that is based on the same revision is
  // refused.
  expect((await recorder.attach({ expectedStateRevision })).body).toEqual(granted.body);
  const late = await recorder.attach({ expectedStateRevision, operationId: 'another' });
  expect(late.status).toBe(409);

  const second = await recorder.connect();
  expect((await recorder.goOn('RESUME')).status).toBe(200);
  // These five frames are numbered from 1 again, as the sequence starts anew after a resume. The
  // time doesn't: their line starts at 2000 ms, where the first ten frames ended.
  recorder.record('xxxxx');
  await expect
    .poll(async () => (await recorder.read()).snapshot.watermarks.durableAudio)
    .toMatchObject({ sequence: '5' });
  // This count needs a service without other open recordings. It holds because this test runs
  // first, so a test placed before it must not leave a recording open.
  expect((await ask('GET /realtime/recording-sessions')).body.sessions).toHaveLength(1);
  await recorder.control('STOP');
  const stopped = await recorder.seal('STOP');
  expect(stopped).toMatchObject({
    snapshot: { state: 'RECORDING_STATE_STOPPED', stopReceipt: { boundary: { sequence: '5' } } },
  });
  // The service closes the socket itself once the recording is sealed, with the normal code 1000,
  // unlike the 1006 of the cut connection.
  expect(await second.closed).toBe(1000);
  expect(second.messages.at(-1)).toMatchObject({ event: { case: 'summaryRun' } });
  // Each phase of a control has a receipt that can be read later.
  expect((await recorder.seal('STOP')).operation).toEqual(stopped.operation);
  // Phase 1 is the request to stop, which came before the seal. Its receipt stays readable after
  // the second phase has its own.
  const { operation } = await recorder.read('?operationId=STOP&phase=1');
  expect(operation).toMatchObject({ phase: 'RECORDING_CONTROL_PHASE_REQUEST' });
  // The empty list is left out of the JSON, so the body is an empty object.
  expect((await ask('GET /realtime/recording-sessions')).body).toEqual({});

  const observer = await client.connect(
    `/ws/summary/runs/${runId}/events`,
    'vorlane.v1.summary-run-events',
    StreamRunEventsRequestSchema,
    RunEventSchema,
  );
  // This observer connects after the end and still gets the events from the beginning. The service
  // then closes the stream, so the list of messages is complete when it is checked.
  observer.send({});
  expect(await observer.closed).toBe(1000);
  const seen = observer.messages.map(({ event }) => event.case);
  // One line was heard before the restart and one after it. Two events show that the log was kept,
  // and that the restored transcriber didn't write the first line again.
  expect(seen.filter((each) => each === 'asrFinal')).toHaveLength(2);
  expect(seen.filter((each) => each === 'sessionCompleted')).toHaveLength(1);
  expect(seen.at(-1)).toBe('sessionCompleted');

  await expect
    .poll(async () => (await ask(`GET /moments/${momentId}`)).body)
    .toMatchObject({
      detail: { moment: { title: 'Tea', status: 'MOMENT_STATUS_DONE', transcriptRevision: '1' } },
    });
  const { transcript } = (await ask(`GET /moments/${momentId}/transcript`)).body;
  // The second line is the five frames after the pause: 5 times 200 ms make its 1000 ms. They have
  // no silence after them, so it is the end of the recording that finishes this line.
  expect((transcript as { segments: object[] }).segments).toMatchObject([
    { startMs: '400' },
    { startMs: '2000', durationMs: '1000' },
  ]);
  // The comparison covers every byte, so a frame lost or stored twice around the pause, the
  // restart or the cut would show.
  expect(await soundOf(momentId)).toEqual(Buffer.concat(recorder.sound));
});

test('sends a live summary during the recording, and new names of speakers', async () => {
  const recorder = new TestRecorder(client);
  const socket = await recorder.connect();
  recorder.record('xxxx....');
  // The listener also sends a live summary as an event of its own. This helper looks only at those
  // wrapped in `summaryEvent`, which is why one finished line gives a count of 1.
  const told = (kind: string) =>
    socket.messages.flatMap(({ event }) =>
      event.case === 'summaryEvent' && event.value.event.case === kind ? [event.value.event] : [],
    );
  await expect.poll(() => told('liveSummary')).toHaveLength(1);
  const [line] = linesOf(socket);
  // The second entry of the summary has to name the segment of the line it is based on, so that a
  // reader can get from the summary to the words.
  const quote = { locator: { value: { segmentId: line!.segmentId } } };
  expect(told('liveSummary')).toMatchObject([
    { value: { change: { value: { upserts: [{}, { sources: [quote] }] } } } },
  ]);
  const { runId } = await recorder.read();
  const speakers = [{ speaker_id: 'speaker-1', display_name: 'Agnes' }];
  // The change is made by an ordinary call, not over the recorder's socket. The recorder has to
  // hear of it all the same.
  await ask(`PATCH /summary/runs/${runId}/speaker-map`, { speakers });
  await expect
    .poll(() => told('speakerMapUpdated'))
    .toMatchObject([{ value: { speakers: [{ displayName: 'Agnes' }] } }]);
});

test('pauses a recording when nobody speaks, and resumes it when the user wants to', async () => {
  const silencePolicy = { enabled: true, timeoutSeconds: 2 };
  const recorder = new TestRecorder(client, { silencePolicy });
  await recorder.connect();
  // Nine silent frames are 1800 ms, just below the timeout of 2000 ms. The two frames that follow
  // make it 2200 ms, and the service begins to pause.
  recorder.record(`xx${'.'.repeat(9)}`);
  expect((await recorder.read()).snapshot.state).toBe('RECORDING_STATE_ACTIVE');
  recorder.record('..');
  await expect
    .poll(async () => (await recorder.read()).snapshot)
    .toMatchObject({
      state: 'RECORDING_STATE_PAUSING',
      pauseReason: 'RECORDING_PAUSE_REASON_SILENCE',
    });
  // The service began this pause itself, so the test has no operation id of its own. The device
  // has to take it from the pending control to seal the pause.
  const { operationId } = (await recorder.read()).snapshot.pendingControl!;
  expect(await recorder.seal('PAUSE', operationId)).toMatchObject({
    snapshot: {
      state: 'RECORDING_STATE_PAUSED',
      resumeMode: 'RECORDING_RESUME_MODE_USER_CONFIRMATION',
    },
  });
  await recorder.goOn('RESUME');
  // Another 1000 ms of silence must not pause the recording again. It would if the 2200 ms from
  // before the pause still counted.
  recorder.record('.....');
  await expect
    .poll(async () => (await recorder.read()).snapshot)
    .toMatchObject({
      state: 'RECORDING_STATE_ACTIVE',
      watermarks: { durableAudio: { sequence: '5' } },
    });
});

test('still knows after a restart when somebody last spoke', async () => {
  const silencePolicy = { enabled: true, timeoutSeconds: 2 };
  const recorder = new TestRecorder(client, { silencePolicy });
  await recorder.connect();
  // The numbers are chosen so that a lost memory would show. Speech ends at 2400 ms, and the
  // silence is 800 ms before the restart and 1000 ms after one more frame, below the timeout. A
  // service that had forgotten the speech would count all 3400 ms as silence and pause.
  recorder.record('xxxxxxxxxxxx....');
  const heard = async () => (await recorder.read()).snapshot.watermarks.durableAudio.sequence;
  await expect.poll(heard).toBe('16');
  await client.restart();
  await recorder.connect();
  recorder.record('.');
  await expect.poll(heard).toBe('17');
  expect((await recorder.read()).snapshot.state).toBe('RECORDING_STATE_ACTIVE');
});

test('accepts the last audio after the device has reported the end of the recording', async () => {
  const recorder = new TestRecorder(client);
  await recorder.connect();
  recorder.record('xxxx');
  await recorder.control('STOP');
  // These four frames are held back. They belong to the recording, but the service doesn't have
  // them when the seal arrives.
  recorder.record('xxxx', true);
  // The request isn't awaited here, because it can only succeed as hoped if the late frames arrive
  // while it is still open. The wait below gives it time to reach the service first.
  const sealed = recorder.seal('STOP');
  await wait(300);
  recorder.sendLate();
  const { snapshot } = (await sealed) as { snapshot: { stopReceipt: object } };
  // A flag that is false is left out of the JSON, so the missing property means that no upload of
  // the whole recording is needed.
  expect(snapshot.stopReceipt).not.toHaveProperty('fullRecordingRecoveryRequired');
});

test('transcribes the last words even if the service is restarted after the stop', async () => {
  const recorder = new TestRecorder(client);
  await recorder.connect();
  // No silence follows the last four frames, so their line is unfinished when the service
  // restarts. The seal has to finish it, from 1600 ms to 2400 ms.
  recorder.record('xxxx....xxxx');
  await expect
    .poll(async () => (await recorder.read()).snapshot.watermarks.durableAudio.sequence)
    .toBe('12');
  await recorder.control('STOP');
  await client.restart();
  await recorder.seal('STOP');
  const { momentId } = await recorder.read();
  const { transcript } = (await ask(`GET /moments/${momentId}/transcript`)).body;
  expect((transcript as { segments: object[] }).segments).toMatchObject([
    { durationMs: '800' },
    { startMs: '1600', durationMs: '800' },
  ]);
});

test('transcribes words that are missing in the live audio when the recording itself is uploaded', async () => {
  const recorder = new TestRecorder(client, {}, true);
  const socket = await recorder.connect();
  recorder.record('xxxx....');
  recorder.record('xx', true);
  // The two frames held back are dropped for good. After the skip, the device numbers its frames
  // from 1 again, so the sequence 2 below stands for the two frames after the gap.
  recorder.lose();
  await recorder.goOn('SKIP_TO_LIVE');
  recorder.record('xx');
  await expect
    .poll(async () => (await recorder.read()).snapshot.watermarks.durableAudio.sequence)
    .toBe('2');
  // These 100 frames never reach the service, because the socket is closed before they are sent.
  // The boundary of the stop lies behind them, which makes the upload of the whole recording
  // necessary.
  recorder.record('x'.repeat(100), true);
  socket.close();
  await recorder.control('STOP');
  const required = { fullRecordingRecoveryRequired: true };
  expect(await recorder.seal('STOP')).toMatchObject({
    snapshot: { watermarks: required, stopReceipt: required },
  });
  const { momentId } = await recorder.read();
  const path = `/moments/${momentId}`;
  const segments = async () => {
    const { transcript } = (await ask(`GET ${path}/transcript`)).body;
    return (transcript as { segments: object[] } | undefined)?.segments;
  };
  // The live audio is incomplete, yet its two lines are stored, since no uploaded audio is there
  // to take their place.
  expect(await segments()).toHaveLength(2);
  // Until the upload, the moment plays the live audio, with silence in the gaps.
  const [first, last] = [recorder.sound.slice(0, 8), recorder.sound.slice(10, 12)];
  // The recorder's list also holds the two lost frames, at positions 8 and 9, so the slices leave
  // them out. Zero bytes of the same length stand in their place, which keeps the later sound at
  // its right time.
  const silence = Buffer.alloc(2 * first[0]!.length);
  expect(await soundOf(momentId)).toEqual(Buffer.concat([...first, silence, ...last]));

  const whole = Buffer.from('the whole recording');
  // The duration matches what was recorded: 8, 2, 2 and 100 frames are 112, or 22.4 seconds.
  const asset_id = await client.store(whole, { mime_type: 'audio/mpeg', duration_sec: 22 });
  const source = { type: 'SOURCE_TYPE_AUDIO', asset_id };
  const added = await ask(`POST ${path}/sources`, { source, realtime_audio_incomplete: true });
  expect(added.body).toMatchObject({ realtimeRecoveryAccepted: true });
  // The moment has a transcript at any time, also while it is processed again.
  expect(await segments()).toHaveLength(5);
  expect(await fileOf(momentId)).toEqual(whole);
});

test('does not restore a deleted recording when its device uploads the sound later', async () => {
  const key = 'deleted recording';
  const recorder = new TestRecorder(client, { managedMomentIdempotencyKey: key });
  await recorder.connect();
  await ask(`DELETE /moments/${(await recorder.read()).momentId}`);
  // The key is the one the recording gave to its moment. A deleted moment still occupies its key,
  // so the answer is 404 and not a new moment.
  const late = await ask('POST /moments', { title: 'Planning', idempotency: { key } });
  expect(late).toMatchObject({ status: 404, body: { code: 'MOMENT_DELETED' } });
});

test('keeps corrected lines and summaries when the missing sound is uploaded', async () => {
  const recorder = new TestRecorder(client, {}, true);
  const socket = await recorder.connect();
  recorder.record('xxxx....xxxx....');
  await expect
    .poll(async () => (await recorder.read()).snapshot.watermarks.durableAudio.sequence)
    .toBe('16');
  recorder.record('x'.repeat(100), true);
  socket.close();
  await recorder.control('STOP');
  await recorder.seal('STOP');
  const { momentId, runId } = await recorder.read();
  const path = `/moments/${momentId}`;
  const read = async () => (await ask(`GET ${path}?includes=MOMENT_INCLUDE_DOCUMENT`)).body;
  const lines = async () => {
    const { transcript } = (await ask(`GET ${path}/transcript`)).body;
    return (transcript as { segments: { segmentId: string; text: string }[] }).segments;
  };
  const done = { moment: { status: 'MOMENT_STATUS_DONE' } };
  // The edits below need a finished summary, because they change its first section and pass on the
  // document's revision.
  await expect.poll(read).toMatchObject({ detail: done });
  const { warnings, document } = (await read()) as {
    warnings: object[];
    document: { documentId: string; revision: string; templates: { templateId: string }[] };
  };
  expect(warnings).toEqual([{ code: 'VORLANE_RECORDING_INCOMPLETE' }]);

  const [first, second] = await lines();
  // An edit names the revision it is based on. The end of the recording stores the lines as
  // revision 1, so the first correction passes 1.
  const correct = (segment_id: string, text: string, expected_transcript_revision: number) =>
    ask(`PATCH ${path}/transcript`, {
      edits: [{ upsert: { segment_id, text } }],
      expected_transcript_revision,
    });
  expect((await correct(first!.segmentId, 'Corrected', 1)).status).toBe(200);
  const { documentId, revision, templates } = document;
  const [section] = templates;
  const template = { ...section, title: 'Mine' };
  const place = `/summary/documents/${documentId}/templates/${section!.templateId}`;
  const change = { template, expected_document_revision: revision };
  expect((await ask(`PUT ${place}`, change)).status).toBe(200);

  const asset_id = await client.store(Buffer.from('all of it'), {
    mime_type: 'audio/mpeg',
    duration_sec: 23,
  });
  const source = { type: 'SOURCE_TYPE_AUDIO', asset_id };
  await ask(`POST ${path}/sources`, { source, realtime_audio_incomplete: true });
  // The first two lines come from the live audio and keep their text and ids. The other three fill
  // the time after them at steps of five seconds. There is none at 20000, as the file has only 23
  // seconds.
  expect(await lines()).toMatchObject([
    { text: 'Corrected' },
    { segmentId: second!.segmentId },
    { startMs: '5000' },
    { startMs: '10000' },
    { startMs: '15000' },
  ]);
  // An edit that is based on the earlier lines is refused.
  expect((await correct(second!.segmentId, 'Late', 2)).status).toBe(409);
  const kept = (await read()) as { document: { templates: object[] } };
  expect(kept).toMatchObject({ detail: done, document: { templates: [{ title: 'Mine' }] } });
  // A corrected section isn't marked for review. Otherwise, guests would read it in another language.
  expect(kept.document.templates[0]).not.toHaveProperty('needsReview');
  // The upload has closed the gap, so the warning that was expected above has to be gone.
  expect(await read()).not.toHaveProperty('warnings');
  expect(await ask(`GET /summary/runs/${runId}`)).toMatchObject({
    body: { status: 'RUN_STATUS_COMPLETED' },
  });
});

test('responds with the moment even if its live sound is deleted during the request', async () => {
  const recorder = new TestRecorder(client);
  await recorder.connect();
  recorder.record('xxxx....');
  await recorder.control('STOP');
  await recorder.seal('STOP');
  const { momentId } = await recorder.read();
  // The real method is taken before the spy replaces it, so that the mock can still call it.
  const { stream } = ObjectStore.prototype;
  // The first read deletes the folder of the sound just before opening the file, which a parallel
  // request could do as well. For a key 'a/b/c', the folder is 'a/b/'. A `function` is needed
  // here, because an arrow function would have no `this` of the store.
  vi.spyOn(ObjectStore.prototype, 'stream').mockImplementationOnce(function (
    this: ObjectStore,
    key,
  ) {
    this.deleteFolder(key.slice(0, key.lastIndexOf('/') + 1));
    return stream.call(this, key);
  });
  const recorded = `GET /moments/${momentId}?includes=MOMENT_INCLUDE_RECORDING_URL`;
  expect((await ask(recorded)).status).toBe(200);
});

const [mp3, m4a] = ['audio/mpeg', 'audio/mp4'];

// Each file has a type, a length and a start after the recording's, both in milliseconds. The live
// sound is 20 frames, or 4000 ms. In the third case, the files end at 1000 + 3000 = 4000, so the
// live sound has it all. In the fourth, they end at 7000, so it lacks a part. In the second, the
// file starts at 3600 and misses nearly everything before.
test.each([
  ['the uploaded file if it holds the whole recording', [[mp3, 3000, 0]], true],
  [
    'more than the uploaded file if that is only the end of an interrupted recording',
    [[mp3, 3000, 3600]],
    false,
  ],
  [
    'the live sound if it holds all that two files of different types hold',
    [
      [mp3, 1000, 0],
      [m4a, 3000, 1000],
    ],
    false,
  ],
  [
    'the first of two files of different types if the live sound lacks a part',
    [
      [mp3, 1000, 0],
      [m4a, 6000, 1000],
    ],
    true,
  ],
] as const)('plays %s', async (_, files, playsFile) => {
  const recorder = new TestRecorder(client);
  await recorder.connect();
  // The time is taken before the first frame is sent, as the starts of the files are counted from
  // it.
  const begunAt = Date.now();
  recorder.record('x'.repeat(20));
  // Make the start of the summary differ clearly from the start of the recording.
  await wait(1000);
  await recorder.control('STOP');
  await expect
    .poll(async () => (await recorder.read()).snapshot.watermarks.durableAudio.sequence)
    .toBe('20');
  await recorder.seal('STOP');
  const { momentId } = await recorder.read();

  for (const [type, milliseconds, startsLaterMs] of files) {
    const started_at = new Date(begunAt + startsLaterMs).toISOString();
    const about = { filename: 'talk', segment_mime_type: type, started_at };
    const { recordingUpload } = (await ask('POST /recording-uploads', about)).body;
    const { recordingUploadId } = recordingUpload as { recordingUploadId: string };
    const upload = `/recording-uploads/${recordingUploadId}`;
    // The content of each file is simply the name of its type. The checksum has to be that of the
    // same bytes that are sent to the ticket's address below.
    const content_md5 = createHash('md5').update(type).digest('base64');
    const part = { part_number: 1, size_bytes: type.length, content_md5 };
    const { ticket } = (await ask(`POST ${upload}/multipart/parts:ticket`, part)).body;
    const { uploadUrl, method, headers } = ticket as { uploadUrl: string } & RequestInit;
    await fetch(uploadUrl, { method, headers, body: type });
    const whole = { parts: [{ part_number: 1 }], candidate_recorded_duration_ms: milliseconds };
    const finished = (await ask(`POST ${upload}/multipart:complete`, whole)).body;
    const { asset } = finished.recordingUpload as { asset: { id: string } };
    const source = { type: 'SOURCE_TYPE_AUDIO', asset_id: asset.id };
    await ask(`POST /moments/${momentId}/sources`, { source });
  }
  // The text 'audio/mpeg' can only come from the first kind of file. Live sound has a header and
  // samples, so it never equals it.
  expect(String(await fileOf(momentId)) === mp3).toBe(playsFile);
});

test('refuses audio with a gap, and asks the device to send it again over the next connection', async () => {
  const recorder = new TestRecorder(client);
  const socket = await recorder.connect();
  recorder.record('xxxx', true);
  // One of the four frames is dropped, so the rest arrive with a gap in their numbers.
  recorder.lose(1);
  recorder.sendLate();
  expect(await socket.closed).toBe(1008);
  // The reason has to come as a message before the socket closes, since the device learns from it
  // that trying again makes sense.
  expect(socket.messages.at(-1)).toMatchObject({
    event: {
      case: 'error',
      value: { code: 'RECORDING_AUDIO_MISSING', retry: { retryable: true } },
    },
  });
  // Without a sequence, no frame counts as stored. The device therefore has to send all of them
  // again, not only the lost one.
  expect((await recorder.read()).snapshot.watermarks.durableAudio).not.toHaveProperty('sequence');
});

test('sends dictated text word by word, then as a whole, and finally polished', async () => {
  const { messages, closed, send } = await client.connect(
    '/ws/dictation',
    'vorlane.v1.dictation',
    DictationClientMessageSchema,
    DictationServerMessageSchema,
  );
  send({ frame: { case: 'start', value: { sampleRate } } });
  // Two stretches of speech give two sentences. The second is cut short by the stop after two
  // frames, yet the final text contains it as a whole. Ten frames make the 2000 ms.
  for (const value of framesOf('xxxx....xx')) send({ frame: { case: 'audio', value } });
  send({ frame: { case: 'stop', value: {} } });
  expect(await closed).toBe(1000);
  // The first partial text is a single word in lower case, as polishing comes only at the end.
  expect(messages[0]).toMatchObject({ event: { case: 'partial', value: { text: 'this' } } });
  const refinedText =
    'This is a sample conversation. The local service recognises no speech, so nobody said this.';
  expect(messages.at(-1)).toMatchObject({
    event: { case: 'completed', value: { refinedText, audioDurationMs: 2000 } },
  });
});

/** Lets a colleague read the moment through a project, and returns the colleague's token. */
async function addColleague(momentId: string): Promise<string> {
  const project = '/projects/sample-tool-library';
  await ask(`POST ${project}/moments:link`, { momentIds: [momentId] });
  const { body } = await ask(`POST ${project}/invitations`, { role: 'PROJECT_ROLE_VIEWER' });
  const { token } = body.invitation as { token: string };
  const { accessToken } = await client.signIn('new@example.com');
  await ask(`POST /project-invitations/${token}:accept`, {}, accessToken);
  return accessToken;
}

test('plays and shows what a lost device has sent, until it comes back with the rest', async () => {
  const recorder = new TestRecorder(client, {}, true);
  await recorder.connect();
  recorder.record('xxxx....');
  await expect
    .poll(async () => (await recorder.read()).snapshot.watermarks.durableAudio.sequence)
    .toBe('8');
  const { recording, captureToken, generation } = recorder;
  const presence = { recording, generation, captureToken, sequence: 1 };
  await ask('POST /realtime/recordings:heartbeat', presence);
  const { momentId } = await recorder.read();
  const path = `/moments/${momentId}`;
  const linesToRead = async () => {
    const { transcript } = (await ask(`GET ${path}/transcript`)).body;
    return (transcript as { segments: object[] } | undefined)?.segments.length;
  };
  // While the device still reports itself, neither lines nor sound are given out, although eight
  // frames are stored.
  expect([await linesToRead(), await fileOf(momentId)]).toEqual([undefined, undefined]);

  // Only `Date` is faked. Timers stay real, otherwise polling and sockets would stand still. After
  // 61 seconds without a heartbeat, the device counts as lost.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 61_000 });
  onTestFinished(() => void vi.useRealTimers());
  expect(await linesToRead()).toBe(1);
  expect(await soundOf(momentId)).toEqual(Buffer.concat(recorder.sound));
  const follow = async (token?: string) => {
    const opened = await client.connect(
      `/ws/moments/${momentId}/stream`,
      'vorlane.v1.moment-stream',
      StreamMomentRequestSchema,
      StreamMomentResponseSchema,
      token,
    );
    opened.send({ id: BigInt(momentId) });
    await expect
      .poll(() => opened.messages[0]?.event)
      .toMatchObject({ case: 'progress', value: { detail: RunProgressDetail.WAITING } });
    return opened;
  };
  const stream = await follow();
  const colleagues = await follow(await addColleague(momentId));

  // The device continues the recording, and is lost again.
  await ask('POST /realtime/recordings:heartbeat', { ...presence, sequence: 2 });
  await expect
    .poll(() => stream.messages.at(-1)?.event)
    .toMatchObject({ case: 'progress', value: { detail: RunProgressDetail.UNSPECIFIED } });
  // The device is back, so the file that could be played a moment ago is withheld again.
  expect(await fileOf(momentId)).toBeUndefined();
  recorder.record('xxxx....');
  await expect
    .poll(async () => (await recorder.read()).snapshot.watermarks.durableAudio.sequence)
    .toBe('16');
  // `Date.now()` is already the faked time here, so this adds another 61 seconds to it instead of
  // going back.
  vi.setSystemTime(Date.now() + 61_000);
  expect(await linesToRead()).toBe(2);
  expect(await soundOf(momentId)).toEqual(Buffer.concat(recorder.sound));

  await recorder.control('STOP');
  await recorder.seal('STOP');
  await expect.poll(() => stream.messages.at(-1)?.event.case).toBe('completed');
  const last = () => colleagues.messages.at(-1)?.event;
  await expect.poll(() => last()?.case).toBe('completed');
  // The moment contains parts that only its owner may see.
  expect(last()?.value).not.toHaveProperty('detail');
  expect(await linesToRead()).toBe(2);
  expect(await soundOf(momentId)).toEqual(Buffer.concat(recorder.sound));
});

test('closes the stream of a colleague who can no longer read the moment', async () => {
  const recorder = new TestRecorder(client);
  await recorder.connect();
  const { momentId } = await recorder.read();
  const stream = await client.connect(
    `/ws/moments/${momentId}/stream`,
    'vorlane.v1.moment-stream',
    StreamMomentRequestSchema,
    StreamMomentResponseSchema,
    await addColleague(momentId),
  );
  stream.send({ id: BigInt(momentId) });
  // The client reconnects if it gets no events.
  await expect.poll(() => stream.messages[0]?.event.case).toBe('progress');
  await ask('POST /projects/sample-tool-library/moments:unlink', { momentIds: [momentId] });
  // The code 1008 tells the client that access was refused, while a stream that has simply
  // finished closes with 1000.
  expect(await stream.closed).toBe(1008);
});

test('lists running recordings before paused ones, and the newest first', async () => {
  const recorders = [1, 2, 3].map(() => new TestRecorder(client));
  // They connect one after the other, so that the order in which they began is certain.
  for (const recorder of recorders) await recorder.connect();
  await recorders[2]!.control('PAUSE');
  await recorders[2]!.seal('PAUSE');
  const { sessions } = (await ask('GET /realtime/recording-sessions')).body as {
    sessions: { recordingState: { recording: { recordingId: string } } }[];
  };
  const own: string[] = recorders.map(({ recording }) => recording.recordingId);
  const listed = sessions.map(({ recordingState }) => recordingState.recording.recordingId);
  // The third is the newest but paused, so it comes last. Recordings left open by earlier tests
  // are filtered out first.
  expect(listed.filter((id) => own.includes(id))).toEqual([own[1], own[0], own[2]]);
});

test('summarizes a recording a week after its device was lost, and still accepts its sound later', async () => {
  const recorder = new TestRecorder(client, {}, true);
  const socket = await recorder.connect();
  recorder.record('xxxx....');
  await expect
    .poll(async () => (await recorder.read()).snapshot.watermarks.durableAudio.sequence)
    .toBe('8');
  socket.close();
  const { momentId } = await recorder.read();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 8 * 24 * 60 * 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  // The clock is moved before the restart, so the service starts up with a recording whose device
  // has been silent for eight days. Nobody has stopped it.
  await client.restart();
  const read = async () => (await ask(`GET /moments/${momentId}`)).body;
  await expect.poll(read).toMatchObject({ detail: { moment: { status: 'MOMENT_STATUS_DONE' } } });

  const about = { mime_type: 'audio/mpeg', duration_sec: 12 };
  const asset_id = await client.store(Buffer.from('twelve seconds'), about);
  const source = { type: 'SOURCE_TYPE_AUDIO', asset_id };
  await ask(`POST /moments/${momentId}/sources`, { source, realtime_audio_incomplete: true });
  const { transcript } = (await ask(`GET /moments/${momentId}/transcript`)).body;
  // The live line of 800 ms stays, and the upload adds one at 5000. Twelve seconds leave no room
  // for a further one of five seconds at 10000.
  expect(transcript).toMatchObject({ segments: [{ durationMs: '800' }, { startMs: '5000' }] });
});
