/*
 * Runs the service end to end through a test client, which sends HTTP requests, opens websockets
 * and restarts the service on its data folder. One client serves the whole file, so data that a
 * test creates is still there for the tests after it, and they use keys and titles of their own.
 * Tests of processing first wait in `follow` for the event stream to close and then read the
 * stored result. Tests of deletion search the raw database file, because an answer of the API
 * could not show what is left on the disk.
 */
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import {
  StreamMomentRequestSchema,
  StreamMomentResponseSchema,
} from '#schema/vorlane/moment/v1/stream_pb.ts';
import type { Tokens } from './testControls.ts';
import { TestClient } from './testClient.ts';

const client = new TestClient();
/**
 * `ask` is called without its client from here on, so it must not depend on `this`.
 */
const { ask } = client;

beforeAll(() => client.start());
afterAll(() => client.stop());

/** Returns all messages of a moment's event stream, after the service has closed it. */
async function follow(id: string) {
  // `closed` is awaited before `messages` is returned, so callers get the complete list.
  const { messages, closed, send } = await client.connect(
    `/ws/moments/${id}/stream`,
    'vorlane.v1.moment-stream',
    StreamMomentRequestSchema,
    StreamMomentResponseSchema,
  );
  send({});
  // 1000 is the websocket code for a normal end. A stream that breaks off fails here instead of
  // passing on a partial list.
  expect(await closed).toBe(1000);
  return messages;
}

test('keeps a session during a restart, and ends the session when somebody uses one of its old tokens', async () => {
  const { refreshToken } = await client.signIn('new@example.com');
  // After the restart, the token can be recognized only by what the service has stored in its
  // folder.
  await client.restart();

  // `renew` returns the whole answer, for checks of a refusal. `tokenAfter` is for renewals that
  // must succeed, and throws if the answer has no tokens.
  const renew = (token: string) => ask('POST /auth/refresh', { refresh_token: token });
  const tokenAfter = async (token: string) =>
    ((await renew(token)).body.tokens as Tokens).refreshToken;
  const second = await tokenAfter(refreshToken);
  // The response was lost, and the computer was asleep for two days before it repeats the request.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 48 * 3_600_000 });
  // Only `Date` is faked, so timers and network traffic still run in real time. The first token
  // gives `second` again and no further token, since `second` itself has not been used yet.
  expect(await tokenAfter(refreshToken)).toBe(second);
  // The first use of `second` moves the session on, so the chain is now `refreshToken`, `second`,
  // `third`.
  const third = await tokenAfter(second);
  // A delayed request gets the newest token, too. Otherwise, it would invalidate the tokens in earlier responses.
  vi.setSystemTime(Date.now() + 15 * 60_000);
  expect(await tokenAfter(refreshToken)).toBe(third);
  // Using `third` adds a fourth token, which makes the first one three steps old.
  const newest = await tokenAfter(third);

  // 61 seconds after `third` was used, the first token no longer counts as a delayed request but
  // as reuse.
  vi.setSystemTime(Date.now() + 61_000);
  const stolen = await renew(refreshToken);
  expect(stolen).toMatchObject({ status: 401, body: { code: 'AUTH_TOKEN_REUSE_DETECTED' } });
  // `newest` was never used before, so its refusal shows that the whole session has ended and not
  // just the old token.
  expect((await renew(newest)).status).toBe(401);
  // The tests below share this process and need the true time again.
  vi.useRealTimers();
});

test('refuses to start a second service in the folder of a running one', async () => {
  await expect(client.start()).rejects.toThrow('already');

  // Both rivals get the same folder and start at the same moment, so neither finds a service that
  // is already running.
  const first = new TestClient();
  const rivals = [first, new TestClient(first.folder)];
  // `Promise.all` would reject with the loser and hide which rival has started. `allSettled` keeps
  // both results, in the order of `rivals`.
  const starts = await Promise.allSettled(rivals.map((rival) => rival.start()));
  // Either rival may win, so the results are sorted before the comparison.
  expect(starts.map(({ status }) => status).sort()).toEqual(['fulfilled', 'rejected']);
  // The index in `starts` leads back to the winner, which is the one with a service to stop.
  await rivals.find((_, index) => starts[index]!.status === 'fulfilled')!.stop();
});

test('leaves no data of a deleted account, not even questions that others asked in its projects', async () => {
  const { accessToken, refreshToken } = await client.signIn('new@example.com');
  await client.restart();
  const { projectId } = (await ask('POST /projects', { name: 'Attic' }, accessToken)).body;
  const invited = await ask(`POST /projects/${projectId}/invitations`, {}, accessToken);
  const { token } = invited.body.invitation as { token: string };
  // No access token is passed, so somebody other than the project's owner accepts the invitation
  // and then asks the question.
  await ask(`POST /project-invitations/${token}:accept`, {});
  const question = { projectId, content: [{ inputText: 'Where are the gooseberries?' }] };
  // A `delta` shows that an answer was streamed. Without this check, the search at the end could
  // succeed simply because the question never arrived.
  expect(await client.follow('/profile/chat:stream', question)).toContain('delta');
  // Size and hash fit the four bytes of `late`, so the upload below can't be refused for its
  // content.
  const sha256 = createHash('sha256').update('late').digest('hex');
  const file = { filename: 'late.wav', source_type: 'audio', size_bytes: 4, sha256 };
  // The upload begins before the deletion, so its form is still at hand when the account is gone.
  const begun = await ask('POST /moment-assets/uploads:initiate', file, accessToken);
  const { uploadUrl, formFields } = begun.body as { uploadUrl: string; formFields: object };
  await ask('DELETE /users/me', undefined, accessToken);
  expect((await ask('POST /auth/refresh', { refresh_token: refreshToken })).status).toBe(401);

  const form = new FormData();
  for (const [name, value] of Object.entries(formFields)) form.append(name, String(value));
  form.append('file', new Blob(['late']));
  expect((await fetch(uploadUrl, { method: 'POST', body: form })).status).toBe(403);

  // `latin1` turns each byte into one character, so text can be found in the binary file.
  let kept = '';
  await client.restart(() => {
    kept = readFileSync(join(client.folder, 'vorlane.db'), 'latin1');
  });
  expect(kept).not.toMatch(/gooseberries/i);
});

test('applies a fault to as many requests as the test wants', async () => {
  // The pattern covers `/users/me`. The service answers the script call itself before it looks for
  // faults, so that call uses up neither of the two.
  const match = { method: 'GET', path: '/users/*' };
  // oxlint-disable-next-line unicorn/no-thenable -- the service's word for what happens
  await ask('POST /__local/script', { match, times: 2, then: { status: 503 } });
  // The array awaits one call after the other, so the fault hits the first two and the third gets
  // the normal answer.
  const calls = [
    await ask('GET /users/me'),
    await ask('GET /users/me'),
    await ask('GET /users/me'),
  ];
  expect(calls.map(({ status }) => status)).toEqual([503, 503, 200]);
});

test('handles a repeated request with the same key only once', async () => {
  const note = { title: 'Unheard-of', idempotency: { key: 'note-1' } };
  // The second request starts only after the first was answered, so this covers a repetition and
  // not two requests at once.
  const [first, again] = [await ask('POST /moments', note), await ask('POST /moments', note)];
  expect(again.body).toEqual(first.body);
  const { body } = await ask('GET /moments?query=unheard');
  expect(body.moments).toHaveLength(1);
  // The same key with another title is a conflict. Returning the first moment would hide that the
  // new title was not saved.
  const other = await ask('POST /moments', { ...note, title: 'Another' });
  expect(other).toMatchObject({
    status: 409,
    body: { commonCode: 'COMMON_ERROR_CODE_IDEMPOTENCY_CONFLICT' },
  });
});

test('creates no moment twice after a restart, and none again that was deleted', async () => {
  const note = { title: 'Elderberries', idempotency: { key: 'note-2' } };
  const { moment } = (await ask('POST /moments', note)).body;
  const path = `/moments/${(moment as { id: string }).id}`;
  await client.restart();
  // The key outlives the restart, so the repeated request returns the stored moment.
  expect((await ask('POST /moments', note)).body).toEqual({ moment });
  await ask(`DELETE ${path}`);
  // The key is still known after the deletion. A service that had forgotten it would create the
  // moment again.
  expect((await ask('POST /moments', note)).status).toBe(404);
  let kept = '';
  await client.restart(() => {
    kept = readFileSync(join(client.folder, 'vorlane.db'), 'latin1');
  });
  // This shows that the file has readable content, without which the next check would prove
  // nothing.
  expect(kept).toContain('accounts');
  expect(kept).not.toMatch(/elderberries/i);
});

test('refuses an edit that is based on an older transcript, and changes nothing', async () => {
  const path = '/moments/1/transcript';
  const { transcript } = (await ask(`GET ${path}`)).body as {
    transcript: { revision: string; segments: { segmentId: string; text: string }[] };
  };
  const [first, second] = transcript.segments;
  // Each edit carries the revision that was read at the start. The first edit raises it to 2, so
  // the second one is out of date.
  const edit = (edits: object[]) => ({
    edits,
    expectedTranscriptRevision: transcript.revision,
  });
  // An `upsert` without a `segmentId` adds a segment, here directly after the first one.
  const inserted = { upsert: { text: 'New line' }, afterSegmentId: first!.segmentId };
  const changes = [{ deleteSegmentId: second!.segmentId }, inserted];
  const accepted = await ask(`PATCH ${path}`, edit(changes));
  expect(accepted.body).toMatchObject({
    transcript: {
      revision: '2',
      segments: expect.arrayContaining([expect.objectContaining({ text: 'New line' })]),
    },
  });
  const stale = await ask(`PATCH ${path}`, edit([{ deleteSegmentId: first!.segmentId }]));
  expect(stale).toMatchObject({ status: 409, body: { code: 'MOMENT_TRANSCRIPT_CONFLICT' } });
  const now = (await ask(`GET ${path}`)).body.transcript as typeof transcript;
  // The first segment is still there although the refused edit would have deleted it, and the new
  // line stands where the second one was.
  expect(now.segments.slice(0, 2).map(({ text }) => text)).toEqual([first!.text, 'New line']);
});

test('serves ranges of an uploaded recording, and transcribes the recording as soon as it belongs to a moment', async () => {
  // Each digit equals its own offset, so the bytes 3 to 5 must read `345`.
  const bytes = new TextEncoder().encode('0123456789');
  const file = {
    filename: 'digits.mp3',
    mime_type: 'audio/mpeg',
    source_type: 'audio',
    duration_sec: 12,
    size_bytes: bytes.length,
    sha256: createHash('sha256').update(bytes).digest('hex'),
  };
  const { body: ticket } = await ask('POST /moment-assets/uploads:initiate', file);
  // Nothing has been uploaded yet, so completing reports the object as missing, and the ticket
  // stays usable.
  const missing = await ask(`POST /moment-assets/uploads/${String(ticket.uploadId)}:complete`, {});
  expect(missing.body.metadata).toMatchObject({ upload_state: 'object_missing' });

  // The fields in `change` come last in the spread and so replace those of the ticket.
  const send = (change: Record<string, string> = {}, file = bytes) => {
    const form = new FormData();
    for (const [name, value] of Object.entries({ ...(ticket.formFields as object), ...change })) {
      form.append(name, String(value));
    }
    form.append('file', new Blob([file]), 'digits.mp3');
    return fetch(String(ticket.uploadUrl), { method: 'POST', body: form });
  };
  expect((await send({ Signature: 'forged' })).status).toBe(403);
  // Nine bytes instead of the announced ten. The refused attempts don't use up the ticket, as the
  // uploads after them show.
  expect((await send({}, bytes.slice(1))).status).toBe(400);
  expect((await send({}, new Uint8Array(100_000))).status).toBe(400);
  const atOnce = await Promise.all([send(), send(), send()]);
  // One upload wins and the others find the object taken. Which one wins is open, hence the
  // sorting.
  expect(atOnce.map(({ status }) => status).toSorted()).toEqual([204, 409, 409]);
  expect((await send()).status).toBe(409);

  const done = await ask(`POST /moment-assets/uploads/${String(ticket.uploadId)}:complete`, {});
  const { id } = done.body.asset as { id: string };
  const { downloadUrl } = (await ask(`GET /moment-assets/${id}/download-url`)).body;
  const part = await fetch(String(downloadUrl), { headers: { Range: 'bytes=3-5' } });
  expect([part.status, part.headers.get('content-range'), await part.text()]).toEqual([
    206,
    'bytes 3-5/10',
    '345',
  ]);
  // The last byte has the offset 9, so a range from 10 on is empty, and the answer names just the
  // total size.
  const afterEnd = await fetch(String(downloadUrl), { headers: { Range: 'bytes=10-' } });
  expect([afterEnd.status, afterEnd.headers.get('content-range')]).toEqual([416, 'bytes */10']);
  // A changed expiry date must make the address invalid, or anybody could extend it.
  expect((await fetch(String(downloadUrl).replace(/Expires=\d/, 'Expires=9'))).status).toBe(403);

  const { moment } = (await ask('POST /moments', { title: 'Digits' })).body;
  const path = `/moments/${(moment as { id: string }).id}`;
  // No processing job is requested here, so adding the source must start the transcription by
  // itself.
  await ask(`POST ${path}/sources`, { source: { type: 'SOURCE_TYPE_AUDIO', asset_id: id } });
  await follow((moment as { id: string }).id);
  expect((await ask(`GET ${path}?includes=MOMENT_INCLUDE_RECORDING_URL`)).body).toMatchObject({
    detail: { moment: { status: 'MOMENT_STATUS_DONE' } },
    recording: { asset: { id } },
  });
  const { transcript } = (await ask(`GET ${path}/transcript`)).body;
  expect((transcript as { segments: object[] }).segments).toHaveLength(2);
});

// The columns are the type at upload, the type that is served, and how browsers treat the file.
// The type with a line break could otherwise add a header of its own, and an SVG is a download
// because it can contain scripts.
test.each([
  ['text/html', 'text/html', 'attachment'],
  ['text/javascript', 'application/octet-stream', 'attachment'],
  ['text/html\nX: y', 'application/octet-stream', 'attachment'],
  ['image/svg+xml', 'image/svg+xml', 'attachment'],
  ['image/png', 'image/png', 'inline'],
])(
  'never runs a stored file of the type %j, and lets browsers show only pictures',
  async (mime_type, type, use) => {
    // The name needs more than `encodeURIComponent`, which leaves parentheses as they are.
    const about = { filename: 'Días (1).html', mime_type, source_type: 'file' };
    const id = await client.store(Buffer.from('<form>Sign in</form>'), about);
    const { downloadUrl } = (await ask(`GET /moment-assets/${id}/download-url`)).body;
    const { headers } = await fetch(String(downloadUrl));
    expect(Object.fromEntries(headers)).toMatchObject({
      'content-disposition': `${use}; filename*=UTF-8''D%C3%ADas%20%281%29.html`,
      'content-security-policy': "sandbox; default-src 'none'",
      'content-type': type,
      'x-content-type-options': 'nosniff',
    });
  },
);

test('sends the result in the event stream of a finished moment', async () => {
  // Matching against an array also compares its length, so this must be the only event.
  expect(await follow('5')).toMatchObject([
    { event: { case: 'completed', value: { detail: { moment: { id: 5n } } } } },
  ]);
});

test('transcribes and summarizes a note, reports the progress, and takes the title from the first words', async () => {
  const sources = [
    {
      type: 'SOURCE_TYPE_TEXT',
      text: 'Agnes has tea.\n\nI will bring milk.\nWho cooks?\n| Cake | 2 |\n| - | - |',
    },
  ];
  // This title has no words of the note, so the title below must come from the text.
  const { moment } = (await ask('POST /moments', { title: 'Recording · 09:05', sources })).body;
  const { id } = moment as { id: string };
  // `follow` returns only when the stream has closed, so it is awaited after the request that
  // starts the job.
  const following = follow(id);
  await ask(`POST /moments/${id}/processing-jobs`, {});
  const heard = await following;
  // The pattern needs at least two `progress` events before the final one.
  expect(heard.map(({ event }) => event.case).join(' ')).toMatch(/^progress .*progress completed$/);
  const sequences = heard.map(({ sequence }) => Number(sequence));
  // The set drops duplicates and the sorting restores the order, so the lists are equal only if
  // the numbers strictly increase. Gaps are allowed.
  expect(sequences).toEqual([...new Set(sequences)].sort((one, other) => one - other));

  const path = `/moments/${id}?includes=MOMENT_INCLUDE_DOCUMENT`;
  // Blank lines and the separator row of the table give no items, and the cells of a row are
  // joined.
  const items = ['Agnes has tea.', 'I will bring milk.', 'Who cooks?', 'Cake · 2'];
  const said = { sections: [{ items: items.map((text) => ({ text })) }] };
  const templates = [
    { fullContentTemplate: said },
    { todoTemplate: {} },
    { questionsTemplate: {} },
  ];
  expect((await ask(`GET ${path}`)).body).toMatchObject({
    detail: {
      moment: {
        title: 'Agnes has tea',
        status: 'MOMENT_STATUS_DONE',
        summary: 'Agnes has tea.',
      },
    },
    document: { title: 'Agnes has tea', templates },
  });

  const { transcript } = (await ask(`GET /moments/${id}/transcript`)).body as {
    transcript: { revision: string; segments: { segmentId: string }[] };
  };
  const { segmentId } = transcript.segments[0]!;
  // With a `segmentId`, the upsert replaces that segment. Title and summary must follow its first
  // sentence only.
  const edits = [{ upsert: { segmentId, text: 'Agnes has cocoa.  \nI will bring milk.' } }];
  const correction = { edits, expectedTranscriptRevision: transcript.revision };
  await ask(`PATCH /moments/${id}/transcript`, correction);
  expect((await ask(`GET ${path}`)).body).toMatchObject({
    detail: { moment: { title: 'Agnes has cocoa', summary: 'Agnes has cocoa.' } },
  });
});

test('corrects the title that the client has made from the text of a note', async () => {
  const text = 'Dear Mrs Hubert,\n\nthank **you** for the cake.';
  const sources = [{ type: 'SOURCE_TYPE_TEXT', text }];
  // The title runs across the blank line into the second paragraph.
  const note = { title: 'Dear Mrs Hubert, thank', sources };
  const { id } = (await ask('POST /moments', note)).body.moment as { id: string };
  const following = follow(id);
  await ask(`POST /moments/${id}/processing-jobs`, {});
  await following;
  const path = `/moments/${id}/transcript`;
  const { revision, segments } = (await ask(`GET ${path}`)).body.transcript as {
    revision: string;
    segments: { segmentId: string }[];
  };
  // Only the first segment changes. The title must take over the correction and still end with the
  // word from the next paragraph.
  const upsert = { segmentId: segments[0]!.segmentId, text: 'Dear Mrs Huber,' };
  await ask(`PATCH ${path}`, { edits: [{ upsert }], expectedTranscriptRevision: revision });
  expect((await ask(`GET /moments/${id}`)).body).toMatchObject({
    detail: { moment: { title: 'Dear Mrs Huber, thank' } },
  });
});

test('marks a recording without speech as failed, however often it is processed', async () => {
  const { moments } = (await ask('GET /moments?query=car%20park')).body;
  const [{ id }] = moments as [{ id: string }];
  const { job } = (await ask(`POST /moments/${id}/processing-jobs`, {})).body;
  const error = { code: 'MOMENT_TRANSCRIPTION_EMPTY' };
  expect((await follow(id)).at(-1)).toMatchObject({ event: { case: 'failed', value: { error } } });
  const { jobId } = job as { jobId: string };
  // The stored job must give the same error as the stream, for clients that ask later.
  expect((await ask(`GET /moment-processing-jobs/${jobId}`)).body).toMatchObject({
    status: 'MOMENT_PROCESSING_JOB_STATUS_FAILED',
    error,
  });
});

test('shows the transcript of a run while its recording is still running', async () => {
  const { runId } = (await ask('POST /summary/runs', { realtime: { session_id: 'one' } })).body;
  const path = `/summary/runs/${String(runId)}`;
  // `final` marks a finished line and not the end of the recording, so the run goes on.
  await ask(`POST ${path}/events`, { final: { text: 'I will bring milk.' } });
  const { transcript } = (await ask(`GET ${path}/transcript`)).body;
  expect(transcript).toMatchObject({ segments: [{ text: 'I will bring milk.' }] });
});
