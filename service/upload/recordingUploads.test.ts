/*
 * Tests the upload of recordings over HTTP against one service that all tests here share. `begin`
 * starts an upload and returns its path, to which the tests add the call they need. `sendSegments`
 * takes an upload from its first segment to its completion, and `playedWith` goes on to put the
 * results into a moment and listen to it. Many files are just short texts, since only tests that
 * look at the sounds or their length need real audio.
 */
import { createHash } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../testClient.ts';
import { earlyRecordingWith, recordingWith, soundsIn } from './testAudio.ts';

const client = new TestClient();
const { ask } = client;

beforeAll(() => client.start());
afterAll(() => client.stop());

/**
 * A ticket for a part has headers for a plain request, while one for a segment or a whole file has
 * fields for a form.
 */
interface Ticket {
  uploadUrl: string;
  method: string;
  headers?: Record<string, string>;
  formFields?: Record<string, string>;
}

async function begin(about: object = {}) {
  const fields = { filename: 'talk', segment_mime_type: 'audio/mpeg', ...about };
  const { recordingUpload } = (await ask('POST /recording-uploads', fields)).body;
  return `/recording-uploads/${(recordingUpload as { recordingUploadId: string }).recordingUploadId}`;
}

/** Returns the content of the file that a completed upload has created. */
async function contentOf({ recordingUpload }: Record<string, unknown>) {
  const { asset } = recordingUpload as { asset: { id: string } };
  const { downloadUrl } = (await ask(`GET /moment-assets/${asset.id}/download-url`)).body;
  return Buffer.from(await (await fetch(String(downloadUrl))).arrayBuffer());
}

test('joins a recording from its parts, after a damaged part was sent again', async () => {
  const upload = await begin();
  // The ticket is made for `text`, while `sent` is what really goes out, so a test can damage a
  // part on its way.
  const send = async (part_number: number, text: string, sent = text) => {
    const content_md5 = createHash('md5').update(text).digest('base64');
    const wanted = { part_number, size_bytes: text.length, content_md5 };
    const { ticket } = (await ask(`POST ${upload}/multipart/parts:ticket`, wanted)).body;
    const { uploadUrl, method, headers } = ticket as Ticket;
    return (await fetch(uploadUrl, { method, headers, body: sent })).status;
  };
  // Part 2 goes first, to show that the order of arrival doesn't matter.
  expect(await send(2, 'world')).toBe(200);
  // Both texts have 6 bytes, so only the digest can reveal the difference.
  expect(await send(1, 'Hello ', 'Hallo ')).toBe(400);
  const all = { parts: [{ part_number: 1 }, { part_number: 2 }], size_bytes: 11 };
  const complete = () => ask(`POST ${upload}/multipart:complete`, all);
  // The damaged part 1 wasn't kept, so a piece is missing. The upload has to stay open after this
  // refusal, because the missing part follows.
  expect((await complete()).status).toBe(409);
  expect(await send(1, 'Hello ')).toBe(200);
  const [{ body }, again] = [await complete(), await complete()];
  expect(String(await contentOf(body))).toBe('Hello world');
  // A client that has lost the response repeats the request.
  expect(again.body).toEqual(body);

  const { asset } = body.recordingUpload as { asset: { id: string } };
  const about = { title: 'Hello', sources: [{ type: 'SOURCE_TYPE_AUDIO', asset_id: asset.id }] };
  const { moment } = (await ask('POST /moments', about)).body as { moment: { id: string } };
  const abort = async () => (await ask(`POST ${upload}:abort`, {})).status;
  // The upload can't be aborted, because its recording belongs to a moment now.
  expect(await abort()).toBe(409);
  expect(String(await contentOf(body))).toBe('Hello world');
  await ask(`DELETE /moments/${moment.id}`);
});

test('a repeated request continues its upload, unless the recording was deleted', async () => {
  const storeFile = () => client.store(Buffer.from('Hello'), { idempotency: { key: 'file' } });
  const beginRecording = () => begin({ idempotency: { key: 'recording' } });
  // Each run begins with the same key. It also needs a ticket for its segment, so the second run
  // would fail if the first segment still counted as available.
  const sendRecording = async () => {
    const upload = await begin({ idempotency: { key: 'deleted recording' } });
    const sent = await sendSegments(upload, [Buffer.from('Hello')]);
    return (sent.recordingUpload as { asset: { id: string } }).asset.id;
  };
  const [file, upload] = [await storeFile(), await beginRecording()];
  const sources = [{ type: 'SOURCE_TYPE_AUDIO', asset_id: await sendRecording() }];
  const { moment } = (await ask('POST /moments', { title: 'Hello', sources })).body;
  // The recording is expected to go with its moment. The same key must then lead to a new asset
  // instead of the deleted one.
  await ask(`DELETE /moments/${(moment as { id: string }).id}`);
  expect([await storeFile(), await beginRecording()]).toEqual([file, upload]);
  expect(await sendRecording()).not.toBe(sources[0]!.asset_id);
});

test('refuses a file that arrives after its user has cancelled the upload', async () => {
  const about = { source_type: 'audio', mime_type: 'audio/wav', size_bytes: 5 };
  const { body } = await ask('POST /moment-assets/uploads:initiate', about);
  const ticket = body as unknown as Ticket & { uploadId: string };
  // The client still holds a ticket that was issued before this call, so the refusal can't depend
  // on the ticket being withheld.
  await ask(`POST /moment-assets/uploads/${ticket.uploadId}:abort`, {});
  expect(await post(ticket, Buffer.from('Hello'))).toBe(403);
});

test('deletes a recording that has arrived completely if its upload is aborted afterwards', async () => {
  const sent = await sendSegments(await begin(), [Buffer.from('Hello')]);
  const { recordingUploadId: id } = sent.recordingUpload as { recordingUploadId: string };
  // No moment uses this recording, so aborting succeeds even though the upload is complete, and
  // its file disappears.
  expect((await ask(`POST /recording-uploads/${id}:abort`, {})).status).toBe(200);
  const { asset } = sent.recordingUpload as { asset: { id: string } };
  expect((await ask(`GET /moment-assets/${asset.id}/download-url`)).status).toBe(404);
});

/** Uploads a recording in segments, each of which is a complete file. */
async function sendSegments(upload: string, segments: Uint8Array[]) {
  for (const [index, segment] of segments.entries()) {
    const sha256 = createHash('sha256').update(segment).digest('hex');
    // Sequences start at 1, while the index starts at 0.
    const wanted = { sequence: index + 1, sha256, size_bytes: segment.length };
    const { ticket } = (await ask(`POST ${upload}/segments:initiate`, wanted)).body;
    expect(await post(ticket as Ticket, segment)).toBe(204);
  }
  // Claims a minute, far more than the sounds in these tests last, so that a length taken from the
  // request would be noticed.
  const counts = {
    expected_segment_count: segments.length,
    candidate_recorded_duration_ms: 60_000,
  };
  return (await ask(`POST ${upload}:finalize`, counts)).body;
}

/**
 * Sends no content type of its own, because `fetch` has to add the one with the boundary of the
 * form.
 */
async function post({ uploadUrl, method, formFields }: Ticket, content: Uint8Array) {
  const form = new FormData();
  for (const [name, value] of Object.entries(formFields!)) form.append(name, value);
  // The copy has a plain `ArrayBuffer`, which the type of `Blob` asks for, whatever memory
  // `content` points into.
  form.append('file', new Blob([new Uint8Array(content)]));
  return (await fetch(uploadUrl, { method, body: form })).status;
}

test.each([
  ['audio/webm;codecs=opus', recordingWith],
  ['audio/mp4', earlyRecordingWith],
])('joins segments of %s to one recording without gaps', async (type, record) => {
  const upload = await begin({ segment_mime_type: type });
  const segments = [await record([1, 2]), await record([3]), await record([4])];
  const sent = await sendSegments(upload, segments);
  // The service measures the length, and ignores the one in the request.
  expect(sent).toMatchObject({ recordingUpload: { asset: { durationSec: 1 } } });
  // The segments hold 1 and 2, then 3, then 4. The steps of 2 are the same within a segment and
  // across its borders, so joining adds no silence.
  expect(await soundsIn(await contentOf(sent))).toEqual([
    [1, 0],
    [2, 2],
    [3, 4],
    [4, 6],
  ]);
});

test('accepts a segment again that was damaged during the upload', async () => {
  const upload = await begin();
  // Both texts have 3 bytes, so the damage shows only in the digest.
  const [whole, damaged] = [Buffer.from('one'), Buffer.from('two')];
  const sha256 = createHash('sha256').update(whole).digest('hex');
  const wanted = { sequence: 1, sha256, size_bytes: whole.length };
  const initiate = async () => (await ask(`POST ${upload}/segments:initiate`, wanted)).body;
  const available = async () => {
    const { recordingUpload } = (await ask(`GET ${upload}`)).body;
    return (recordingUpload as { availableSegmentCount?: number }).availableSegmentCount;
  };
  await post((await initiate()).ticket as Ticket, damaged);
  // A count of 0 is left out of the JSON, so none available reads as undefined.
  expect(await available()).toBeUndefined();
  const finish = (expected_segment_count = 1) =>
    ask(`POST ${upload}:finalize`, { expected_segment_count });
  expect((await finish()).body).toMatchObject({ code: 'RECORDING_SEGMENT_INVALID' });
  // Asking again deletes the damaged file and returns a fresh ticket. The next request finds the
  // right digest and returns no ticket.
  await post((await initiate()).ticket as Ticket, whole);
  expect(await initiate()).toMatchObject({ alreadyAvailable: true });
  expect(await available()).toBe(1);
  // One segment is far fewer than expected, so this is refused. The huge number also shows that
  // the service doesn't go through every expected sequence. The upload stays open for the correct
  // count.
  expect((await finish(2_000_000_000)).status).toBe(409);
  expect(await contentOf((await finish()).body)).toEqual(whole);
});

/** Creates a moment with these files, and returns the order in which their sounds are played. */
async function playedWith(title: string, files: (() => Promise<string>)[]) {
  const { moment } = (await ask('POST /moments', { title })).body;
  const path = `/moments/${(moment as { id: string }).id}`;
  // One file is sent after another, so the order of `files` is the order of arrival.
  for (const send of files) {
    const source = { type: 'SOURCE_TYPE_AUDIO', asset_id: await send() };
    await ask(`POST ${path}/sources`, { source });
    // Adding the same source twice is intended: the number of sources below must still equal the
    // number of files.
    await ask(`POST ${path}/sources`, { source });
  }
  const { detail, recording } = (await ask(`GET ${path}?includes=MOMENT_INCLUDE_RECORDING_URL`))
    .body as { detail: { sources: object[] }; recording: { downloadUrl: string } };
  expect(detail.sources).toHaveLength(files.length);
  const file = await (await fetch(recording.downloadUrl)).arrayBuffer();
  return (await soundsIn(new Uint8Array(file))).map(([sound]) => sound);
}

test('plays an interrupted recording as one file, whichever part arrives first', async () => {
  // Returns a function, so nothing is sent until `playedWith` calls it.
  const sendInPieces =
    (started_at: string, segment_mime_type: string, sounds: number[], filename = 'talk') =>
    async () => {
      const upload = await begin({ started_at, segment_mime_type, filename });
      const finished = await sendSegments(upload, [await recordingWith(sounds)]);
      return (finished.recordingUpload as { asset: { id: string } }).asset.id;
    };
  // The second half arrives first, and only `started_at` tells the true order. The types differ in
  // the codec parameter, which must not keep the halves apart.
  const halves = [
    sendInPieces('2026-01-01T10:05:00Z', 'audio/webm', [3, 4]),
    sendInPieces('2026-01-01T10:00:00Z', 'audio/webm;codecs=opus', [1, 2]),
  ];
  expect(await playedWith('Two halves', halves)).toEqual([1, 2, 3, 4]);

  // This file is sent whole and without a start time, so only its name says that it began five
  // minutes before the other one.
  const about = { filename: 'recording-20260101-110000.webm', mime_type: 'audio/webm' };
  const sendWhole = async () => client.store(Buffer.from(await recordingWith([1, 2])), about);
  const later = 'recording-20260101-110500.webm';
  const late = [sendInPieces('2026-01-01T10:05:00Z', 'audio/webm', [3, 4], later), sendWhole];
  expect(await playedWith('A late copy', late)).toEqual([1, 2, 3, 4]);
});
