/*
 * Fills a running service with texts and sounds that contain one rare word, deletes them through
 * the API, and then searches the files on disk for that word. The tests share one client and so
 * one folder: what an earlier test leaves behind makes a later search fail. Each search restarts
 * the service, so the calls after it reach a freshly started one.
 */
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { type IncomingMessage, request } from 'node:http';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { TestRecorder } from './realtime/testRecorder.ts';
import { TestClient } from './testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

/** Occurs in every text, name and file that this test sends. */
const word = 'Quillwort';
/**
 * The word and its space take 10 bytes, so this is 40,000 bytes. It isn't real audio, but a stored
 * copy, or a piece of one, can be found by the word.
 */
const sound = Buffer.from(`${word} `.repeat(4000));

/**
 * Fails the test unless the service answers with 200, and names the call in the message. `Answer`
 * is only a cast, so the shape of the body isn't checked.
 */
async function ask<Answer = Record<string, string>>(call: string, body?: object) {
  const answer = await client.ask(call, body);
  expect(answer, call).toMatchObject({ status: 200 });
  return answer.body as Answer;
}

/**
 * Returns the files that contain the word while the service is stopped. Files that end with `.part` are just being
 * deleted, so they don't count.
 */
async function findWord() {
  let found: string[] = [];
  await client.restart(() => {
    const files = readdirSync(client.folder, { recursive: true, withFileTypes: true })
      .filter((file) => file.isFile() && !file.name.endsWith('.part'))
      .map((file) => join(file.parentPath, file.name));
    found = files.filter((file) => readFileSync(file).includes(word));
  });
  return found;
}

const store = (source_type: string) =>
  client.store(sound, { filename: `${word}.txt`, mime_type: 'audio/wav', source_type });

/**
 * The call doubles as the idempotency key, so two enrolments need different call texts to have
 * different keys.
 */
async function enrol(call: string, source: object) {
  const about = { displayName: word, sampleLabel: word, idempotency: { key: call } };
  return ask(call, { ...about, ...source });
}

test('leaves no word and no sound of what a user has deleted', async () => {
  const edits = [{ upsert: { text: `Met Ida in ${word} Yard` } }];
  await ask('PATCH /moments/1/transcript', { edits, expectedTranscriptRevision: 1 });
  const { suggestions } = await ask<{ suggestions: { suggestionId: string }[] }>(
    'GET /suggestions?kind=SUGGESTION_KIND_USER_HOTWORD',
  );
  const [suggested] = suggestions.filter((each) => JSON.stringify(each).includes(word));
  await ask('POST /suggestions:dismiss', { suggestionIds: [suggested!.suggestionId] });

  // Is sent again after the deletion with the same key, to check that the old answer isn't
  // repeated.
  const question = {
    content: [
      { inputText: `Write a document about ${word} Yard` },
      { inputFile: { assetId: await store('file') } },
    ],
    idempotency: { key: 'asked' },
  };
  const answer = await client.follow('/profile/chat:stream', question);
  const [, thread] = /"sessionId":"([^"]+)"/.exec(answer)!;
  // This thread is not deleted, but its answer quotes the recording.
  const quote = { content: [{ inputText: 'Who met Ida?' }] };
  // Without a `sessionId`, the question gets a thread of its own, which still exists at the last
  // search. The word has to vanish from its answer too.
  expect(await client.follow('/profile/chat:stream', quote)).toContain(word);

  const audioSample = { audio: sound.toString('base64'), sampleRate: 16_000 };
  await enrol('POST /voiceprint-registration-jobs', { audioSample });
  // The question mark adds an empty query: the path stays the same, but `enrol` gets another key.
  await enrol('POST /voiceprint-registration-jobs?', {
    fromAsset: { assetId: await store('audio') },
  });
  const flow = await enrol('POST /voiceprint-enrollment-flows', {});
  const at = `/voiceprint-enrollment-flows/${flow.flowId}`;
  const spoken = { audioSample, sampleLabel: word };
  // Both samples go to the same slot, and each assessment raises the flow's revision by one: 1,
  // then 2, and 3 for the cancellation below.
  await ask(`POST ${at}/slots/1:assess`, { ...spoken, expectedRevision: 1 });
  await ask(`POST ${at}/slots/1:assess`, { ...spoken, expectedRevision: 2 });

  const unwanted = await ask<{ asset: { uri: string } }>(
    `GET /moment-assets/${await store('audio')}/download-url`,
  );
  const todo = { content: { title: word }, idempotency: { key: 'todo' } };
  const { todoId, etag } = await ask('POST /todos', todo);
  // No later call names this event, so the last search passes only if its draft text isn't left on
  // the disk.
  await ask('POST /analytics/behavior-events', {
    context: { eventId: 'e' },
    transcriptRevisionConflict: { draftEdits: [{ upsert: { text: word } }] },
  });
  await ask('POST /todos', { content: { title: `${word} seeds` }, idempotency: { key: 'seeds' } });
  const deletion = await client.follow('/profile/chat:stream', {
    sessionId: thread,
    content: [{ inputText: `Delete the to-do about ${word} seeds` }],
  });
  const [, proposalId] = /"proposalId":"([^"]+)"/.exec(deletion)!;
  // Shows that the search can find the word at all. Without this, the empty result at the end
  // would prove nothing.
  expect(await findWord()).not.toEqual([]);

  // Has to come before the thread is deleted, because the proposal is resolved within that thread.
  await client.follow(`/profile/chat/proposals/${proposalId}:resolve`, {
    sessionId: thread,
    decision: 'PROFILE_CHAT_TOOL_PROPOSAL_DECISION_APPROVE',
  });

  await ask(`DELETE /profile/chat/sessions/${thread}`);
  await ask(`POST ${at}:cancel`, { expectedRevision: 3 });
  const { voiceprints } = await ask<{ voiceprints: { featureId: string }[] }>('GET /voiceprints');
  for (const { featureId } of voiceprints)
    await ask(`POST /voiceprints/${featureId}/deletion-jobs`);
  await ask(`DELETE /todos/${todoId}?expectedEtag=${etag}`);
  await ask('DELETE /moments/1');
  await ask(`POST /moment-assets/uploads/${unwanted.asset.uri.split('/').at(-1)}:abort`, {});
  expect(await findWord()).toEqual([]);

  expect((await client.ask('GET /moments/1')).body.code).toBe('MOMENT_DELETED');
  expect(await client.follow('/profile/chat:stream', question)).toContain('CHAT_SESSION_NOT_FOUND');
});

/** Makes a recording, and begins to upload it from its device. */
async function beginUpload() {
  const recorder = new TestRecorder(client);
  const socket = await recorder.connect();
  await expect.poll(async () => (await recorder.read()).momentId).toBeTruthy();
  const { momentId } = await recorder.read();
  socket.close();
  const { recording } = recorder;
  const about = { filename: 'talk', segment_mime_type: 'audio/mpeg', recording };
  const { recordingUpload } = await ask<{ recordingUpload: { recordingUploadId: string } }>(
    'POST /recording-uploads',
    about,
  );
  const upload = `/recording-uploads/${recordingUpload.recordingUploadId}`;
  const deleteMoment = async () => void (await ask(`DELETE /moments/${momentId}`));
  return { upload, deleteMoment };
}

/** Sends a part of a recording. `meanwhile` runs when half of the part has been sent. */
async function sendPart(
  upload: string,
  part_number: number,
  content = sound,
  meanwhile = async () => {},
) {
  const content_md5 = createHash('md5').update(content).digest('base64');
  const part = { part_number, size_bytes: content.length, content_md5 };
  const { ticket } = await ask<{
    ticket: { uploadUrl: string; headers: Record<string, string> };
  }>(`POST ${upload}/multipart/parts:ticket`, part);
  const put = request(ticket.uploadUrl, { method: 'PUT', headers: ticket.headers });
  // Listens before anything is sent, because the answer may arrive while `meanwhile` still runs,
  // and an event without a listener is lost.
  const answer = once(put, 'response') as Promise<[IncomingMessage]>;
  // Both cuts round the same way, so no byte is lost or doubled: 40,000 bytes go as two halves of
  // 20,000, and 5 bytes would go as 2 and 3.
  put.write(content.subarray(0, content.length / 2));
  await meanwhile();
  put.end(content.subarray(content.length / 2));
  return (await answer)[0].statusCode;
}

test('deletes the sound of a deleted recording that its device has uploaded only in part', async () => {
  const { upload, deleteMoment } = await beginUpload();
  expect(await sendPart(upload, 1)).toBe(200);
  expect(await findWord()).not.toEqual([]);

  // The moment is deleted when 20,000 bytes of part 2 have been written. The service has to refuse
  // the part, and to remove part 1 as well as this half.
  expect(await sendPart(upload, 2, sound, deleteMoment)).toBe(403);
  expect(await findWord()).toEqual([]);
  // The device then begins a new upload.
  expect((await client.ask(`GET ${upload}`)).body.code).toBe('RECORDING_UPLOAD_NOT_FOUND');
});

test('deletes the sound of a recording that is deleted while the service joins its parts', async () => {
  const { upload, deleteMoment } = await beginUpload();
  // Large enough that joining takes a while, so that the deletion can fall into it.
  const long = Buffer.alloc(40_000_000, word);
  expect(await sendPart(upload, 1, long)).toBe(200);
  // Isn't awaited yet, because the moment has to be deleted while this call is running.
  const completing = client.ask(`POST ${upload}/multipart:complete`, {
    parts: [{ part_number: 1 }],
  });
  const folder = join(client.folder, 'objects');
  const isWriting = () =>
    readdirSync(folder).some(
      (name) => name.endsWith('.part') && statSync(join(folder, name)).size > 0,
    );
  // A `.part` file with content shows that the joining has begun. The short interval notices it
  // before the joining ends.
  await vi.waitUntil(isWriting, { interval: 1 });
  await deleteMoment();
  expect((await completing).body.code).toBe('RECORDING_UPLOAD_NOT_FOUND');
  expect(await findWord()).toEqual([]);
});

test('keeps a file that belongs to two notes until both notes are deleted', async () => {
  const sources = [{ type: 'SOURCE_TYPE_FILE', asset_id: await store('file') }];
  const write = async (title: string) =>
    (await ask<{ moment: { id: string } }>('POST /moments', { title, sources })).moment.id;
  // If the response for a new note is lost, and the user corrects the note before saving it again, there are two notes.
  const [first, corrected] = [await write('Tlak'), await write('Talk')];
  const address = `GET /moment-assets/${sources[0]!.asset_id}/download-url`;
  await ask(`DELETE /moments/${first}`);
  // `ask` expects 200, so this shows that the file outlives the first note.
  await ask(address);
  await ask(`DELETE /moments/${corrected}`);
  expect((await client.ask(address)).status).toBe(404);
});
