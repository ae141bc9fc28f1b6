/*
 * Runs whole uploads in a browser against a test service, and replaces only the object store, the
 * clock or the desktop host where a case needs a failure. Each upload reports checkpoints, which
 * the tests collect to see what a later attempt could resume from. The recorded service calls then
 * show which steps ran and in which order. The last test checks the text of object store errors on
 * its own.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { objectStoreResponseError } from './objectStoreError.ts';
import { isPermanentUploadError, ObjectStoreRejection } from './uploadErrors.ts';
import { uploadMomentAsset } from './uploadMomentAsset.ts';

const file = new File(['sounds like nothing'], 'a.webm', { type: 'audio/webm;codecs=opus' });
/**
 * Holds the checkpoints in the order of saving, so index 0 is the first of a test and `at(-1)` is
 * the state from which an upload would resume.
 */
const kept: UploadCheckpoint[] = [];
const onCheckpoint = async (checkpoint: UploadCheckpoint) => void kept.push(checkpoint);
const upload = (checkpoint?: UploadCheckpoint) =>
  uploadMomentAsset(file, 'audio', { checkpoint, onCheckpoint, durationSec: 2.2 });

/**
 * Bound before any spy exists, so that the replacement below can pass other requests on without
 * calling itself.
 */
const browserFetch = window.fetch.bind(window);
/** Makes the object store respond with `answer` instead of storing the file. */
function objectStoreAnswers(answer: () => Promise<Response>) {
  vi.spyOn(window, 'fetch').mockImplementation((input, request) =>
    String(input).endsWith('/objects/') ? answer() : browserFetch(input, request),
  );
}
const uploadCalls = async () =>
  (await service.requests()).map(({ call }) => call.split(':').at(-1));

// The reset clears the recorded calls but keeps stored files, on which the repeated upload in the
// first test relies.
beforeEach(async () => {
  kept.length = 0;
  storeTokens(await service.signIn());
  await service.reset();
});
afterEach(() => vi.restoreAllMocks());

test('stores a file, and a repeated upload finds the file without sending it again', async () => {
  const progress: number[] = [];
  const asset = await uploadMomentAsset(file, 'audio', {
    onCheckpoint,
    onProgress: (fraction) => progress.push(fraction),
    durationSec: 2.2,
  });
  // The 2.2 seconds are rounded up to 3.
  expect(asset).toMatchObject({ size_bytes: file.size, source_type: 'audio', duration_sec: 3 });
  expect([progress[0], progress.at(-1)]).toEqual([0, 1]);

  await service.reset();
  // The last checkpoint is enough to get the same asset back with a single `complete` call,
  // without a new ticket.
  expect((await upload(kept.at(-1))).id).toBe(asset.id);
  expect(await uploadCalls()).toEqual(['complete']);
});

test('replaces an upload that the service has closed, and stores the new key first', async () => {
  const closed = { clientUploadKey: 'old', uploadId: 'gone', objectUploaded: true };
  await upload(closed);
  // The new key is saved alone, before an upload id exists for it, so an interruption at this
  // point doesn't lose the key.
  expect(kept[1]).toEqual({ clientUploadKey: expect.not.stringMatching(/^old$/) });
  expect(kept.at(-1)!.clientUploadKey).toBe(kept[1]!.clientUploadKey);
});

test('aborts the upload at the service if the object store refuses the file', async () => {
  objectStoreAnswers(
    async () => new Response('<Error><Code>AccessDenied</Code></Error>', { status: 403 }),
  );
  await expect(upload()).rejects.toBeInstanceOf(ObjectStoreRejection);
  // Status 403 isn't retryable, so the file is sent once. The service is still asked to complete
  // the upload before it is aborted.
  expect(await uploadCalls()).toEqual(['initiate', 'complete', 'abort']);
  // The last checkpoint has a fresh key and no upload id, so the next attempt starts a new upload
  // instead of resuming the aborted one.
  expect(kept.at(-1)).toEqual({
    clientUploadKey: expect.not.stringMatching(kept[0]!.clientUploadKey),
  });
});

/** Makes the object store refuse the next files, because their tickets have expired. */
function expireTickets(count: number) {
  // Counts the refusals left. The last one restores the real `fetch`, so with a count of 1 the
  // second sending reaches the store.
  let left = count;
  objectStoreAnswers(async () => {
    const metadata = { upload_id: kept.at(-1)!.uploadId, upload_state: 'expired' };
    const completion = 'POST /moment-assets/uploads/*:complete';
    // The 412 must be scripted before the 403 is returned, because the upload calls `complete`
    // right after the refusal. It names the upload id of the latest checkpoint.
    await service.script(completion, { status: 412, body: { metadata } });
    left -= 1;
    if (left === 0) vi.restoreAllMocks();
    return new Response(null, { status: 403 });
  });
}

test('sends a file again as a new upload if the object store has refused it because its ticket had expired', async () => {
  expireTickets(1);
  expect(await upload()).toMatchObject({ size_bytes: file.size });
  // An expired upload is replaced without an `abort` call.
  expect(await uploadCalls()).toEqual(['initiate', 'complete', 'initiate', 'complete']);
  expect(kept.at(-1)!.clientUploadKey).not.toBe(kept[0]!.clientUploadKey);
});

test('leaves it to the user to send a file once more whose ticket has expired twice', async () => {
  expireTickets(2);
  await expect(upload()).rejects.toSatisfy(isPermanentUploadError);
  // There is no third `initiate`: one replacement is the limit, and the second expiry ends as a
  // permanent error.
  expect(await uploadCalls()).toEqual(['initiate', 'complete', 'initiate', 'complete']);
});

test('uploads a file from a device whose clock is two hours ahead', async () => {
  const now = Date.now.bind(Date);
  // Adds 7,200,000 ms, which is two hours. A single `initiate` shows that the ticket isn't taken
  // for expired by the device clock.
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 7_200_000);
  expect(await upload()).toMatchObject({ size_bytes: file.size });
  expect(await uploadCalls()).toEqual(['initiate', 'complete']);
});

test('uploads a file that only the page holds, although the desktop application cannot read it', async () => {
  const host = installDesktopShell();
  // Restoring mocks doesn't remove this property, so it is deleted here, even after a failed
  // assertion, to keep later tests free of the desktop host.
  onTestFinished(() => void Reflect.deleteProperty(window, 'appshell'));
  host.answer('BackgroundUpload.enqueue', new Error('file has no local path'));
  const large = new File([new Uint8Array(11 * 1024 * 1024)], 'a.pdf', { type: 'application/pdf' });
  expect(await uploadMomentAsset(large, 'pdf')).toMatchObject({ size_bytes: large.size });
});

test('stops an upload when the session ends, so that the next user never sends the file', async () => {
  objectStoreAnswers(async () => {
    // The session ends while the file is being sent. The network error that follows would normally
    // lead to a retry, but neither a retry nor `complete` or `abort` may follow.
    resetSession();
    throw new Error('Network Error');
  });
  await expect(upload()).rejects.toThrow('Session changed');
  expect(await uploadCalls()).toEqual(['initiate']);
});

// A code with a space isn't an identifier and is dropped. The 16,384 spaces plus the tags exceed
// the body limit, so that body counts as empty. An HTML root yields no details.
test.each([
  [
    '<Error><Code>AccessDenied</Code><RequestId>r-1</RequestId></Error>',
    ' [AccessDenied; request=r-1]',
  ],
  ['<Error><Code>no code</Code></Error>', ''],
  [`<Error><Code>Long</Code>${' '.repeat(16384)}</Error>`, ''],
  ['<html><Code>Proxy</Code></html>', ''],
])(
  'adds the error code and request id of the object store to the message',
  async (body, details) => {
    const failure = await objectStoreResponseError(new Response(body, { status: 403 }), 'Upload');
    expect(failure.message).toBe(`Upload HTTP 403${details}`);
  },
);
