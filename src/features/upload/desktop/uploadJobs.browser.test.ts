/*
 * Exercises the desktop recording queue from enqueue to finished moment, against a test service
 * and a doubled desktop shell. Tests steer outcomes from the service side, by scripting a refusal
 * for a call or by holding the call until it is released. They then compare three views of the
 * same recording: the jobs in the session store, the moments on the service and the files that the
 * shell still lists as pending. Resetting the session plays the part of a restart, after which
 * hydrate has to rebuild the jobs from the disk. Uploads run in the background after enqueue
 * returns, so results are mostly polled.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { recordings } from '../copies/copyStore.ts';
import { useRecordingUploadRecoveryNotices } from '../copies/notices.ts';
import { keepFile } from '../copies/keepFile.ts';
import { beginPeriod } from '../copies/period.ts';
import { activateRecordingUploadRecoveries } from '../recovery/unsentRecordings.ts';
import { deleteRecordingsOfMoment } from '../sending/deleteRecording.ts';
import { discardReplaced, holdLocalRecording } from './interruptedFiles.ts';
import { uploadInParts } from './uploadInParts.ts';
import { claimLocalRecordingForFinish, useRecordingUploadJobStore } from './uploadJobStore.ts';

let me: number;
/**
 * Reads the state anew at each call, so it can be handed to expect.poll as it is.
 */
const store = () => useRecordingUploadJobStore.getState();
const audio = new File(['one, two, three'], 'talk.webm', { type: 'audio/webm' });
/**
 * The default owner is evaluated at each call and so follows the user of the current test. Each
 * call also makes its own idempotency key, which gives each recording its own moment. Tests that
 * need a shared key call the store directly.
 */
const enqueue = (title: string, ownerId = me, managedMomentId?: number) =>
  store().enqueue(audio, {
    ownerId,
    managedMomentId,
    title,
    occurredAt: '2026-03-05T10:00:00Z',
    idempotencyKey: crypto.randomUUID(),
    durationSec: 3,
  });
const titles = async () => (await momentsApi.listMoments()).moments.map(({ title }) => title);
/**
 * An uploaded recording drops out of this list even though its file stays available for playback.
 */
const pending = () => getLocalRecordingStore()!.listPending(String(me));

beforeEach(async () => {
  await service.reset();
  resetSession();
  storeTokens(await service.signIn('new@example.com'));
  // The id is read from the access token, so the tokens must be stored first.
  me = accessTokenUserId()!;
  installDesktopShell();
});

test('uploads recordings one after another, and keeps their files for playback', async () => {
  // Both jobs use the same File object, so the ids have to come from the storage and not from the
  // content. The second call to runQueue finds the queue running and returns; the running loop
  // then picks up the second job.
  const [first, second] = await Promise.all([enqueue('First job'), enqueue('Second job')]);
  expect(first).not.toBe(second);
  await expect.poll(store).toMatchObject({ jobs: [], completedCount: 2 });
  expect(await titles()).toEqual(expect.arrayContaining(['First job', 'Second job']));
  expect(await pending()).toEqual([]);
});

test('deletes the file of a recording with its moment, and no other file', async () => {
  for (const title of ['Deleted', 'Kept']) await enqueue(title);
  await expect.poll(store).toMatchObject({ jobs: [], completedCount: 2 });
  const { moments } = await momentsApi.listMoments();
  const idOf = (title: string) => moments.find((moment) => moment.title === title)!.id;
  const { playbackForMoment } = getLocalRecordingStore()!;

  await deleteRecordingsOfMoment(idOf('Deleted'));
  expect(await playbackForMoment(idOf('Deleted'))).toBeNull();
  expect(await playbackForMoment(idOf('Kept'))).not.toBeNull();
});

test('deletes the browser’s copies of a deleted moment even if the desktop folder is missing', async () => {
  const desktop = installDesktopShell();
  beginPeriod(me);
  const about = { ownerId: me, momentId: 5, durationSec: 3, waitsForTarget: true };
  // A page that was reloaded during the conversation leaves two copies.
  for (const localId of ['before', 'after']) await keepFile({ ...about, localId, file: audio });
  // Deleting may now reject because of the missing folder. The next line ignores that, since this
  // test is about the copies in the browser.
  desktop.plugins.RecordingLocalFile!.list = () => Promise.reject(new Error('ENOENT'));
  await deleteRecordingsOfMoment(5).catch(() => {});
  expect(await recordings.getAll()).toEqual([]);
});

test('deletes a recording that waits for a deleted moment', async () => {
  // The audio is uploaded before the moment is touched. A refusal here therefore leaves a
  // retryable job that still points to moment 5, and that moment doesn't have to exist.
  await service.script('POST /moment-assets/uploads:initiate', { status: 403 });
  await enqueue('Unwanted', me, 5);
  await expect.poll(() => store().jobs).toMatchObject([{ status: 'retryable' }]);
  await deleteRecordingsOfMoment(5);
  expect([store().jobs, await pending()]).toEqual([[], []]);
});

test('deletes a recording whose moment is deleted during the upload, but not if the service has lost the moment', async () => {
  const { id: deletedId } = await momentsApi.createMoment({
    title: 'Deleted',
    type: 'conversation',
    occurred_at: '2026-03-05T10:00:00Z',
    idempotency_key: crypto.randomUUID(),
  });
  // Holding the first call keeps the first job in processing, and the two jobs behind it in the
  // queue, while the moment is deleted.
  await service.hold('POST /moment-assets/uploads:initiate');
  await enqueue('Being sent', me, deletedId);
  await enqueue('Queued', me, deletedId);
  await enqueue('Lost', me, 999_999);
  await expect.poll(() => store().jobs[0]).toMatchObject({ status: 'processing' });
  await momentsApi.deleteMoment(deletedId);
  await deleteRecordingsOfMoment(deletedId);
  const left = () => store().jobs.map(({ title }) => title);
  // The queued job is deleted at once. The one being sent is refused by deleteJob, and the store
  // only remembers the id of its moment.
  expect(left()).toEqual(['Being sent', 'Lost']);
  await service.release();
  // After the release, both remaining jobs find their moment gone. The id of the first is among
  // the moments deleted here, so its recording is discarded. The id 999999 isn't, so that
  // recording is kept for the user to decide.
  await expect.poll(() => store().jobs).toMatchObject([{ title: 'Lost', status: 'retryable' }]);
  expect(await pending()).toMatchObject([{ title: 'Lost' }]);
});

test('asks the user for a new moment if the old one was deleted on another device during the upload', async () => {
  const { id: deletedId } = await momentsApi.createMoment({ title: 'Deleted on the phone' });
  await service.hold('POST /moment-assets/uploads:initiate');
  await enqueue('Still wanted', me, deletedId);
  await expect.poll(() => store().jobs[0]).toMatchObject({ status: 'processing' });
  // Only the service learns of this deletion. As deleteRecordingsOfMoment isn't called, the store
  // can't tell that the user wanted the recording gone, and it asks.
  await momentsApi.deleteMoment(deletedId);
  await service.release();
  const asks = () => useRecordingUploadRecoveryNotices.getState().items;
  await expect.poll(asks).toMatchObject([{ requiresNewMomentConfirmation: true }]);
  // The question must still be there after a restart.
  resetSession();
  // The job is rebuilt from the disk, so the question survives only because leaveManagedMoment
  // stored the new key there.
  await store().hydrate(String(me));
  await expect.poll(asks).toMatchObject([{ requiresNewMomentConfirmation: true }]);
  expect(await titles()).not.toContain('Still wanted');
  // The retry stands for the user's consent. The job has lost its managedMomentId, so sendJob
  // creates a new moment.
  store().retry(store().jobs[0]!.id);
  await expect.poll(store).toMatchObject({ jobs: [], completedCount: 1 });
  expect(await titles()).toContain('Still wanted');
});

test('adds two files of the same recording to one moment', async () => {
  const about = { ownerId: me, title: 'Continued', occurredAt: '2026-03-05T10:00:00Z' };
  // The key identifies the moment and not the file. With one key for both jobs, the second must
  // end up in the moment that the first created.
  const idempotencyKey = crypto.randomUUID();
  const later = new File(['four, five'], 'later.webm', { type: 'audio/webm' });
  await Promise.all(
    [audio, later].map((file) => store().enqueue(file, { ...about, idempotencyKey })),
  );
  await expect.poll(store).toMatchObject({ jobs: [], completedCount: 2 });
  const { moments } = await momentsApi.listMoments();
  const [continued, other] = moments.filter(({ title }) => title === 'Continued');
  expect(other).toBeUndefined();
  expect((await momentsApi.getMoment(continued!.id)).sources).toHaveLength(2);
});

test('uploads a long recording in parts, and no part twice', async () => {
  // With parts of 8 MiB, 17 MiB make three parts: 8, 8 and 1 MiB.
  const file = new File([new Uint8Array(17 * 1024 * 1024)], 'day.webm', { type: 'audio/webm' });
  // Both attempts share this checkpoint. Its key leads the second attempt to the same upload,
  // where the earlier parts are found.
  const checkpoint = { clientUploadKey: crypto.randomUUID() };
  const send = () => uploadInParts(file, '2026-03-05T10:00:00Z', { checkpoint });
  // One ticket is refused. The other two parts still finish, because sendParts waits for all of
  // them before it throws.
  await service.script('POST /recording-uploads/*/multipart/parts:ticket', { status: 403 });
  await expect(send()).rejects.toThrow();
  const countTickets = async () =>
    (await service.requests()).filter(({ call }) => call.endsWith('parts:ticket')).length;
  const before = await countTickets();
  expect(await send()).toMatchObject({ filename: 'day.webm', size_bytes: file.size });
  // Two of the three parts are already there with the right size, so the second attempt needs a
  // single ticket.
  expect((await countTickets()) - before).toBe(1);
});

test('leaves a refused recording to the user, also after a restart', async () => {
  // Unlike the 403 in other tests, a 400 counts as permanent, so the job isn't retried
  // automatically.
  await service.script('POST /moment-assets/uploads:initiate', { status: 400 });
  const id = await enqueue('Refused');
  const refused = { id, status: 'retryable', permanentError: true, autoAttempts: 1 };
  await expect.poll(() => store().jobs).toMatchObject([refused]);

  // The job changes in memory before markRetryable has written to the disk. Without this wait, the
  // reset could come too early and the restart would read the old state.
  await expect.poll(pending).toMatchObject([{ permanentError: true }]);
  resetSession();
  await store().hydrate(String(me));
  expect(store().jobs).toMatchObject([refused]);
  store().retry(id);
  await expect.poll(store).toMatchObject({ jobs: [], completedCount: 1 });
});

test('does not upload a recording while it is being deleted, nor delete it while it is being uploaded', async () => {
  await service.script('POST /moment-assets/uploads:initiate', { status: 403 });
  const id = await enqueue('Unwanted');
  await expect.poll(() => store().jobs).toMatchObject([{ status: 'retryable' }]);
  // Not awaited on purpose: deleteJob sets the status to processing before its first pause, so
  // resume finds nothing to retry while the file is being deleted.
  const deletion = store().deleteJob(id);
  store().resume();
  await deletion;
  expect([store().jobs, await pending()]).toEqual([[], []]);

  await service.hold('POST /moment-assets/uploads:initiate');
  const sent = await enqueue('Wanted');
  // No polling is needed here, because enqueue starts the idle queue before it returns and the job
  // is already processing.
  await expect(store().deleteJob(sent)).rejects.toThrow('couldn’t be deleted');
  await service.release();
  await expect.poll(store).toMatchObject({ jobs: [], completedCount: 1 });
  expect(await titles()).not.toContain('Unwanted');
});

test('retries a failed upload when the network is back', async () => {
  await activateRecordingUploadRecoveries(me);
  await service.script('POST /moment-assets/uploads:initiate', { status: 403 });
  await enqueue('Delayed');
  await expect.poll(() => store().jobs).toMatchObject([{ status: 'retryable' }]);
  // Without this event, the next attempt would wait for the delay set by resumeLater.
  window.dispatchEvent(new Event('online'));
  await expect.poll(store).toMatchObject({ jobs: [], completedCount: 1 });
  expect(await titles()).toContain('Delayed');
});

test('counts only one failure for each start of the application', async () => {
  // Nine refusals are more than the test needs, so the second attempt fails like the first.
  await service.script('POST /moment-assets/uploads:initiate', { status: 403 }, 9);
  const id = await enqueue('Away');
  const failed = { id, status: 'retryable', autoAttempts: 1 };
  await expect.poll(() => store().jobs).toMatchObject([failed]);
  store().resume();
  const tries = async () =>
    (await service.requests()).filter(({ call }) => call.endsWith('uploads:initiate'));
  // The job looks the same after both failures, so the requests have to show that a second attempt
  // took place. The first failure raises autoAttempts from 0 to 1 and sets isCounted; the second
  // then adds 0.
  await expect.poll(tries).toHaveLength(2);
  await expect.poll(() => store().jobs).toMatchObject([failed]);
  expect(await pending()).toMatchObject([{ autoAttempts: 1 }]);
});

test('keeps the recording of another user on the disk for that user', async () => {
  // The file is saved under its owner's id, but no job is added, because the signed-in user is
  // someone else.
  await enqueue('Theirs', 999_999);
  await store().hydrate(String(me));
  expect(store().jobs).toEqual([]);
  expect(await getLocalRecordingStore()!.listPending('999999')).toHaveLength(1);
});

test('finishes the file of a crashed application, but no file that is being recorded', async () => {
  const files = getLocalRecordingStore()!;
  const begin = async (title: string) => {
    // The title doubles as the idempotency key, so the string given to holdLocalRecording below
    // fits either.
    const about = { title, ownerId: String(me), idempotencyKey: title };
    const file = await files.beginActive({ filename: 'a.webm', mimeType: 'audio/webm', ...about });
    await files.appendActive(file!.id, Uint8Array.of(1, 2));
  };
  await begin('Killed');
  await holdLocalRecording('Running');
  await begin('Running');
  // A file without any audio must lead neither to a job nor to a pending entry.
  await files.beginActive({ filename: 'empty.webm', mimeType: 'audio/webm' });
  await store().hydrate(String(me));
  expect(store().jobs).toMatchObject([{ title: 'Killed' }]);
  await expect.poll(store).toMatchObject({ jobs: [], completedCount: 1 });
  expect(await pending()).toMatchObject([{ title: 'Running' }]);
});

test('finishes a file only once if the user returns to the window while the disk is read', async () => {
  const desktop = installDesktopShell();
  const files = getLocalRecordingStore()!;
  const file = { filename: 'a.webm', mimeType: 'audio/webm', ownerId: String(me) };
  await files.appendActive((await files.beginActive(file))!.id, Uint8Array.of(1, 2));
  // Keep the real function before the spy replaces it, because the mock still reads the disk
  // through it.
  const { listPending } = files;
  const reads = vi.spyOn(files, 'listPending').mockImplementation(async (userId) => {
    // Decide this before the first await, as the number of calls may have grown afterwards.
    const isSecond = reads.mock.calls.length === 2;
    const listed = await listPending(userId);
    // If the second read didn't wait its turn, it would now hold a list in which the file is still
    // unfinished, and would finish it again. As hydrate chains its reads, the first has already
    // ended here.
    if (isSecond) await first;
    return listed;
  });
  onTestFinished(() => reads.mockRestore());
  const first = store().hydrate(String(me));
  await store().hydrate(String(me));
  expect(desktop.inputsOf('RecordingLocalFile.finalizeRecording')).toHaveLength(1);
});

test('does not upload a recording again whose upload ends while the disk is read', async () => {
  const files = getLocalRecordingStore()!;
  await service.hold('POST /moment-assets/uploads:initiate');
  const id = await enqueue('Once');
  // Taken while the upload is held, so this list still contains the recording.
  const stale = await files.listPending(String(me));
  expect(stale).toMatchObject([{ id }]);
  // The upload ends between the reading of the list and its use. The job is gone by then, so only
  // endedIds can keep hydrate from adding it again.
  vi.spyOn(files, 'listPending').mockImplementationOnce(async () => {
    await service.release();
    await expect.poll(store).toMatchObject({ jobs: [], completedCount: 1 });
    return stale;
  });
  await store().hydrate(String(me));
  expect(store().jobs).toEqual([]);
});

test('deletes a replaced file when its drive is connected again', async () => {
  const files = getLocalRecordingStore()!;
  const file = { filename: 'a.webm', mimeType: 'audio/webm', ownerId: String(me) };
  const { id } = (await files.beginActive(file))!;
  await files.appendActive(id, Uint8Array.of(1, 2));
  // Just the first attempt to discard fails, which leaves the file on the disk. The following
  // hydrate must delete it instead of turning it into a job.
  vi.spyOn(files, 'discardActive').mockRejectedValueOnce(new Error('ENOENT'));
  discardReplaced(files, id);
  await store().hydrate(String(me));
  expect([store().jobs, await pending()]).toEqual([[], []]);
});

test('stops an upload when its user signs out', async () => {
  await service.hold('POST /moment-assets/uploads:initiate');
  await enqueue('Mine');
  await expect.poll(() => store().jobs).toMatchObject([{ status: 'processing' }]);
  resetSession();
  storeTokens(await service.signIn('sam@example.com'));
  await store().hydrate(String(accessTokenUserId()));
  await service.release();
  // The test expects that nothing happens, which can't be polled for, so it gives a wrongly
  // continued upload some time to show up.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(await titles()).not.toContain('Mine');
  // The variable still holds the first user's id. The stopped upload must leave that user's file
  // pending.
  expect(await getLocalRecordingStore()!.listPending(String(me))).toHaveLength(1);
});

test('does not upload a recording that is still being saved', async () => {
  // Saving directly, without enqueue, gives a file on the disk that has no job, as in the middle
  // of a save.
  const { id } = await getLocalRecordingStore()!.save({
    filename: 'a.webm',
    mimeType: 'audio/webm',
    bytes: Uint8Array.of(1, 2),
    ownerId: String(me),
  });
  const release = claimLocalRecordingForFinish(id);
  await store().hydrate(String(me));
  expect(store().jobs).toEqual([]);
  // The claim ends only after a running hydration, so a list read during the save can't add the
  // job. The next hydrate may.
  await release();
  await store().hydrate(String(me));
  expect(store().jobs).toMatchObject([{ id }]);
});
