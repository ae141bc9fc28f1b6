/*
 * Tests background uploads against a fake shell whose queue sends its requests through
 * `window.fetch`. The hook replaces `fetch`, so each request leaves its file in `sent` and gets
 * the response that `answer` makes.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { installDesktopShell } from '../doubles/desktop.ts';
import type { HostDouble } from '../doubles/plugins.ts';
import type { BackgroundUpload } from './adapters.ts';
import { getBackgroundUpload } from './backgroundUpload.ts';
import { getLocalRecordingStore } from './recordingStore.ts';

const mebibyte = 1024 * 1024;
const ticket = {
  uploadURL: `${location.origin}/put`,
  method: 'POST',
  formFields: { 'Content-Type': 'audio/webm' },
};
let host: HostDouble;
let uploads: BackgroundUpload;
let sent: File[];
let answer: () => Promise<Response>;

beforeEach(() => {
  host = installDesktopShell();
  uploads = getBackgroundUpload()!;
  sent = [];
  answer = async () => new Response(null, { status: 204 });
  // `answer` is looked up at the time of the request, so a test can replace it after this hook has
  // run.
  vi.spyOn(window, 'fetch').mockImplementation((_url, request) => {
    sent.push((request!.body as FormData).get('file') as File);
    return answer();
  });
});
afterEach(() => vi.restoreAllMocks());

const enqueued = () => host.inputsOf('BackgroundUpload.enqueue') as { id: string; file: object }[];
/**
 * Saves the bytes to the local store first, because `openRecording` accepts only the id of a
 * stored recording.
 */
const recordingOf = async (bytes: Uint8Array) => {
  const talk = { filename: 'talk.webm', mimeType: 'audio/webm', bytes };
  const { id } = await getLocalRecordingStore()!.save(talk);
  return (await uploads.openRecording(id))!;
};

test('uploads a recording from the disk and reports its progress', async () => {
  const handle = await recordingOf(Uint8Array.from('abc', (letter) => letter.charCodeAt(0)));
  // This is the SHA-256 hash of the three bytes of 'abc'.
  expect(handle).toMatchObject({
    size: 3,
    sha256: 'ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad',
  });
  const progress = vi.fn();
  uploads.onProgress(progress);
  expect(await uploads.send(handle, ticket)).toEqual({ ok: true, status: 204 });
  expect(await sent[0]?.text()).toBe('abc');
  expect(progress).toHaveBeenCalledWith({ handle: handle.handle, sent: 3, total: 3 });
  // The queue's id belongs to one attempt and differs from the handle, so it is read from the
  // recorded call.
  expect(host.inputsOf('BackgroundUpload.remove')).toEqual([{ id: enqueued()[0]!.id }]);

  expect(await uploads.close(handle)).toBe(true);
  expect(await uploads.send(handle, ticket)).toMatchObject({
    message: 'upload handle is no longer available',
  });
});

test('refuses a second upload of the same handle, and returns an error of the service', async () => {
  answer = async () => new Response(null, { status: 403 });
  const handle = await recordingOf(Uint8Array.of(1));
  // Both calls are made before either can finish, so the second must already see the first one
  // running.
  const [first, second] = await Promise.all([
    uploads.send(handle, ticket),
    uploads.send(handle, ticket),
  ]);
  expect(first).toMatchObject({ ok: false, status: 403 });
  expect(second).toMatchObject({ ok: false, message: 'upload is already in progress' });
  expect(sent).toHaveLength(1);
});

test('a cancelled upload ends as cancelled, even before it has begun', async () => {
  // A response that never comes keeps an upload running until it is cancelled.
  answer = () => new Promise(() => undefined);
  const handle = await recordingOf(Uint8Array.of(1));
  const early = uploads.send(handle, ticket);
  // `send` is still preparing at this point, so the file must never be requested.
  await uploads.cancel(handle);
  expect(await early).toMatchObject({ ok: false, aborted: true });
  expect(sent).toEqual([]);

  // A cancelled attempt doesn't use up its handle. This time, the test waits for the request
  // before it cancels.
  const late = uploads.send(handle, ticket);
  await expect.poll(() => sent).toHaveLength(1);
  await uploads.cancel(handle);
  expect(await late).toMatchObject({ ok: false, aborted: true });
});

test('keeps at most ten mebibytes in memory', async () => {
  expect(await uploads.openBytes(new Uint8Array(10 * mebibyte))).not.toBeNull();
  // The limit is inclusive: 10,485,760 bytes are accepted, and one more gives null.
  expect(await uploads.openBytes(new Uint8Array(10 * mebibyte + 1))).toBeNull();
});

test('finds out by polling that an upload has ended', async () => {
  const handle = await recordingOf(Uint8Array.of(1));
  // With this answer the queue never starts the upload, so no event reports its end and only `get`
  // can tell. The answer has no status, hence the 200 below.
  host.answer('BackgroundUpload.enqueue', undefined);
  host.answer('BackgroundUpload.get', { upload: { id: 'any', state: 'succeeded' } });
  expect(await uploads.send(handle, ticket)).toEqual({ ok: true, status: 200 });
});
