/*
 * Drives recordings from the capture through the stores on the device to their moment, and
 * compares the sound that arrives with the sound that was recorded. The tests share one service,
 * one session and one device, which `beforeEach` puts back to a known state. Faults come from
 * `service.script`, which changes the answers to chosen requests, and from spies on the stores. A
 * closed page is imitated by `losePage`, and `activate` then plays the next start of the
 * application, which has to find and deliver what was left. Since delivery goes on in the
 * background, results are polled instead of read once.
 */
import { service } from '#base/testing/service.ts';
import { skipWaits } from '#base/testing/skipWaits.ts';
import { abortableDelay } from '#base/abortable.ts';
import { hashBlobSha256 } from '#base/hashBlob.ts';
import { holdLock } from '#base/locks.ts';
import { randomUuid } from '#base/random.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { t } from '#i18n/texts.ts';
import { ReportedFailure } from '#transport/failures/errors.ts';
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import type { SegmentedRecordingFinish } from '../capture/captureFinish.ts';
import { closePage, startRecording, type TestRecording } from '../capture/testRecording.ts';
import { prepareLeftRecording } from '../recovery/makeReady.ts';
import { sealLeftRecording } from '../recovery/sealLeft.ts';
import {
  activateRecordingUploadRecoveries,
  awaitedCaptures,
} from '../recovery/unsentRecordings.ts';
import { isCapturedHere } from '../copies/captureClaim.ts';
import { SegmentedRecordingCaptureError, SilentDatabaseError } from '../copies/failures.ts';
import { storedFiles } from '../copies/fileDatabase.ts';
import { fileIdOf } from '../copies/fileIds.ts';
import { recordings } from '../copies/copyStore.ts';
import { keepFile } from '../copies/keepFile.ts';
import { captureHeartbeatMs, partSizeBytes } from '../copies/limits.ts';
import { captureLock, syncLock } from '../copies/locks.ts';
import { useRecordingUploadRecoveryNotices } from '../copies/notices.ts';
import { beginPeriod } from '../copies/period.ts';
import { storedPieces } from '../copies/piecesDatabase.ts';
import { clearDevice, fillDisk, heldHere } from '../copies/testDevice.ts';
import { cutFile } from './cutFile.ts';
import { deliver } from './deliver.ts';
import { deleteWithUpload } from './discard.ts';
import { keepPiecesAsFile } from './keepPiecesAsFile.ts';
import { retargetSegmentedRecordingFromDeletedMoment } from './lostMoment.ts';
import { addRecordedAudio, isInMoment } from './recordedMoment.ts';
import { RecordingWork } from './recordingWork.ts';
import { cancelDelivery, deliveryTimers } from './schedule.ts';
import { sendItem, sendRecordingOfMoment } from './sendNow.ts';
import { longRawSound } from './testRawSound.ts';

/**
 * Assigned at each sign-in in `beforeEach`. The default parameter of `activate` reads it at the
 * time of the call, so it gets the current user.
 */
let me: number;
const somebodyElse = 999_999;
/**
 * Reads the state anew at each call, so the function itself can be handed to `expect.poll`.
 */
const items = () => useRecordingUploadRecoveryNotices.getState().items;
const calls = async () => (await service.requests()).map(({ call }) => call);
/**
 * Compares just the end of a call, so a test needs no knowledge of the ids that come before it in
 * the path.
 */
const callsTo = async (end: string) => (await calls()).filter((call) => call.endsWith(end));

/** Searches for unsent recordings, as the application does at its start. */
const activate = (userId = me) => activateRecordingUploadRecoveries(userId);

// The order matters: the tokens must be stored before the user id can be read from them, and the
// device is cleared before `activate`, which would otherwise find recordings of the previous test
// and deliver them.
beforeEach(async () => {
  await service.reset();
  resetSession();
  storeTokens(await service.signIn('new@example.com'));
  me = accessTokenUserId()!;
  await clearDevice();
  await activate();
  // Vitest runs the returned function after the test, even after a failed one, so no spy on a
  // store or on the clock reaches the next test.
  return () => vi.restoreAllMocks();
});

/** Returns the audio of a moment. */
async function soundOf(momentId: number): Promise<Blob> {
  const { sources } = await momentsApi.getMoment(momentId);
  // Every test that fetches the sound through this function thereby also checks that it was added
  // to the moment exactly once.
  expect(sources).toHaveLength(1);
  const { download_url } = await momentAssetsApi.getMomentAssetDownload(sources[0]!.asset_id!);
  return (await fetch(download_url)).blob();
}

async function expectSame(one: Blob, other: Blob): Promise<void> {
  expect(one.size).toBe(other.size);
  // Comparing hashes keeps the message of a failure short, even for sounds of several mebibytes.
  expect(await hashBlobSha256(one)).toBe(await hashBlobSha256(other));
}

/**
 * A target without a `momentId`, so the moment is created from these values on delivery. The key
 * is new at each call, because the same key would give the same moment again.
 */
const titled = (title: string) => ({
  fallback: { title, occurredAt: '2026-03-05T10:00:00Z', idempotencyKey: randomUuid() },
});

/**
 * The context has a single frame because nothing is rendered. It is needed just for
 * `decodeAudioData`, whose result knows the duration.
 */
const secondsIn = async (sound: Blob): Promise<number> =>
  (await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(await sound.arrayBuffer())).duration;

/**
 * The order is that of a page that ends a recording: the capture stops, the recorder hands over
 * its last sound, and the chunks are sealed after that. Sealing earlier could leave the last sound
 * out.
 */
async function finish({ capture, stop }: TestRecording) {
  const finishing = capture.stop();
  const recorded = await stop();
  await finishing.sealPrimary();
  await finishing.setTarget({ realtimeFinalized: false });
  return { finishing, recorded };
}

/** Waits for the upload, and returns the id of the moment. */
async function untilSaved(finishing: SegmentedRecordingFinish): Promise<number> {
  const { momentId } = await finishing.complete();
  // Fails here if the delivery ends without a moment, instead of later in a request with an
  // undefined id.
  expect(momentId).toBeTypeOf('number');
  return momentId!;
}

/** Stores the recording as one file beside the pieces, as the page that records does at the end. */
async function keepWholeFile(finishing: SegmentedRecordingFinish, momentId: number) {
  // The file is stored with `waitsForTarget`, so `setTarget` has to follow. Until the target is
  // confirmed, `nextStep` answers 'LATER' for a whole file.
  const file = await finishing.localRecording();
  await finishing.keepFile({ momentId, file, durationSec: 1, waitsForTarget: true });
  await finishing.setTarget({ momentId, realtimeFinalized: false });
}

test('uploads a recording byte for byte, and deletes it from the device', async () => {
  const recording = await startRecording({ ownerId: me });
  await abortableDelay(500);
  // Add more than one part, so that its upload begins during the recording.
  recording.append(new Blob([new Uint8Array(partSizeBytes).fill(7)]));
  // The added bytes fill one part, and the sound around them is much shorter than another, so
  // exactly one ticket is expected before the end of the recording.
  await expect.poll(() => callsTo('parts:ticket')).toHaveLength(1);
  const { localId } = recording.capture;
  const [part] = await storedPieces.getMultipartParts(localId);
  const firstLeft = async () => (await storedPieces.getPrimaryChunks(localId))[0]?.sequence;
  // Chunks that went into the part are removed from the device. If the last of them has the
  // sequence 4, the first one left must be 5: a lower number means that a chunk was kept, a higher
  // one that sound was lost.
  await expect.poll(firstLeft).toBe(part!.lastPrimarySequence! + 1);
  // Records more sound after the part, so the end of the recording has to be joined to what was
  // already uploaded.
  await abortableDelay(500);
  const { finishing, recorded } = await finish(recording);
  const momentId = await untilSaved(finishing);
  await expectSame(await soundOf(momentId), recorded);
  expect(await recordings.getAll()).toEqual([]);
  expect(await storedPieces.getMultipartParts(finishing.localId)).toEqual([]);
});

test('stores the whole file at once if the browser’s data was cleared during the recording', async () => {
  // Disable the heartbeat, which would notice the missing record.
  vi.spyOn(window, 'setInterval').mockReturnValue(0 as never);
  const { capture, stop } = await startRecording({ ownerId: me });
  await abortableDelay(500);
  const finishing = capture.stop();
  const recorded = await stop();
  // Waits until the capture has written everything. A late write could otherwise store something
  // after the data is cleared in the next line.
  await finishing.captureComplete();
  await storedPieces.replace(capture.localId);
  const { id: momentId } = await momentsApi.createMoment({ title: 'Cleared' });
  const file = new File([recorded], 'talk.webm', recorded);
  await finishing.keepFile({ momentId, file, durationSec: 1, waitsForTarget: true });
  await finishing.setTarget({ momentId, realtimeFinalized: false });
  // The id must be the one given to `keepFile`. Another id would mean that a second moment was
  // created for the same sound.
  expect(await untilSaved(finishing)).toBe(momentId);
  await expectSame(await soundOf(momentId), recorded);
});

test('stops recording segments after another window has deleted the recording', async () => {
  // Replaces the interval functions before the recording starts, so that its heartbeat runs on the
  // fake clock. Timeouts stay real, because polling depends on them.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const { capture } = await startRecording({ ownerId: me });
  await storedPieces.replace(capture.localId);
  // Moves the clock by one heartbeat, which finds that the record is gone and gives up the
  // capture. Finishing the segments must then fail instead of storing them for a deleted
  // recording.
  vi.advanceTimersByTime(captureHeartbeatMs);
  await expect.poll(() => isCapturedHere(capture.localId)).toBe(false);
  await expect(capture.segments.finish()).rejects.toThrow('lease was lost');
});

test('does not upload a part twice if the response was lost', async () => {
  const recording = await startRecording({ ownerId: me });
  await abortableDelay(500);
  // The object reaches the service, but the answer is lost three times in a row. The single ticket
  // expected below shows that the part was not requested anew for these repetitions.
  await service.script('PUT /objects/*', { drop: 'answer' }, 3);
  const { finishing, recorded } = await finish(recording);
  const momentId = await untilSaved(finishing);
  await expectSame(await soundOf(momentId), recorded);
  expect(await callsTo('parts:ticket')).toHaveLength(1);
});

test('asks again if the service does not say whether it has joined the parts', async () => {
  const recording = await startRecording({ ownerId: me });
  await abortableDelay(500);
  // Has no `status`, so the answer says neither that the parts are joined nor that joining has
  // failed. Both the completion and the query for the progress give it, and the delivery must go
  // on asking.
  const recordingUpload = { recordingUploadId: 'silent' };
  await service.script('POST *multipart:complete', { status: 200, body: { recordingUpload } });
  await service.script('GET /recording-uploads/*', { status: 200, body: { recordingUpload } });
  const { finishing, recorded } = await finish(recording);
  const momentId = await untilSaved(finishing);
  await expectSame(await soundOf(momentId), recorded);
});

test('starts a new upload if the service has lost the old one', async () => {
  const recording = await startRecording({ ownerId: me, target: titled('Forgotten') });
  await abortableDelay(500);
  // Keeps the parts from being joined, so the recording is still on the device, with an unfinished
  // upload, when the service forgets that upload.
  await service.script('POST *multipart:complete', { status: 503 }, 9);
  const { finishing, recorded } = await finish(recording);
  await finishing.captureComplete();
  // This pass may fail because of the scripted answers. The failure doesn't matter here, as the
  // upload just has to be left unfinished.
  await deliver(finishing.localId).catch(() => {});
  // On a slow machine, the next scheduled attempt could run between the reset of the service and the change below.
  cancelDelivery(finishing.localId);
  await service.reset();
  // Points the copy at an upload that the service doesn't know, which is what a lost upload looks
  // like from the device.
  await recordings.change(finishing.localId, () => ({
    recordingUploadId: 'gone',
  }));
  const momentId = await untilSaved(finishing);
  await expectSame(await soundOf(momentId), recorded);
});

test('uploads the segments if the parts cannot be used', async () => {
  let mediaEndMs = 0n;
  let segmentId = 'first';
  // `segment` is a function, so the capture reads the current values of the variables above. They
  // must therefore be changed before `pause` or `resume`, which end one segment and begin the
  // next.
  const recording = await startRecording({
    ownerId: me,
    managed: { id: 'managed', segment: () => ({ segmentId, mediaStartMs: 0n, mediaEndMs }) },
  });
  await abortableDelay(1200);
  mediaEndMs = 1200n;
  recording.capture.pause();
  segmentId = 'second';
  recording.capture.resume();
  await abortableDelay(1200);
  mediaEndMs = 2400n;
  // A conflict is a refusal that concerns the parts, not the recording, so the two stored segments
  // are uploaded in their place.
  await service.script('POST *multipart:complete', {
    status: 409,
    body: { code: 'RECORDING_UPLOAD_CONFLICT' },
  });
  const { finishing } = await finish(recording);
  const momentId = await untilSaved(finishing);
  expect(await callsTo('segments:initiate')).toHaveLength(2);
  // The service joins this sound from two segments, so it isn't compared with the recorded bytes.
  // The lower bound just excludes an empty or tiny result.
  expect((await soundOf(momentId)).size).toBeGreaterThan(1000);
});

test('accepts a segment whose response was lost, and uploads segments that were recorded in the meantime', async () => {
  const managed = { segmentId: 'one', mediaStartMs: 0n, mediaEndMs: 0n };
  const recording = await startRecording({
    ownerId: me,
    managed: { id: 'managed', segment: () => managed },
  });
  const { capture } = recording;
  const { localId } = capture;
  // Chooses the segments directly, so the delivery doesn't try parts first.
  await recordings.change(localId, () => ({ uploadMode: 'SEGMENTS' }));
  await abortableDelay(1200);
  capture.pause();
  capture.resume();
  await expect.poll(() => storedPieces.getSegments(localId)).toHaveLength(1);
  // Keeps the first request open. The pass is thus in the middle of its work while the next
  // segment is recorded and the capture ends, and it has to notice the segment that it didn't see
  // at its start.
  await service.hold('POST *segments:initiate');
  const pass = deliver(localId);
  await expect.poll(() => callsTo('segments:initiate')).toHaveLength(1);
  await abortableDelay(1200);
  const { finishing } = await finish(recording);
  await finishing.captureComplete();
  // The object store refuses to receive the same segment again.
  await service.script('POST /objects/', { drop: 'answer' });
  // The lost answer must be scripted before this line, because the held pass goes on to send its
  // segment as soon as the request is released.
  await service.release();
  await pass;
  await untilSaved(finishing);
});

/** Makes a recording that exists only in segments, and closes its page after the upload has begun. */
async function lostSegments(title: string): Promise<void> {
  const managed = { segmentId: 'one', mediaStartMs: 0n, mediaEndMs: 0n };
  const recording = await startRecording({
    ownerId: me,
    target: titled(title),
    managed: { id: 'managed', segment: () => managed },
  });
  await abortableDelay(1200);
  recording.capture.pause();
  const { localId } = recording.capture;
  await expect.poll(() => storedPieces.getSegments(localId)).toHaveLength(1);
  const copy = () => recordings.get(localId);
  // Waits until the copy knows its upload. If the page closed earlier, the next start would begin
  // a first upload instead of continuing one.
  await expect.poll(copy).toMatchObject({ recordingUploadId: expect.any(String) });
  await losePage(recording);
  // Without chunks, no whole file can be put together, so the segments are the one source of the
  // sound. The spy comes after the page is closed, because the capture itself works with the
  // chunks.
  vi.spyOn(storedPieces, 'getPrimaryChunks').mockResolvedValue([]);
}

test('uploads the segments again if the service has lost the sound, and once more only if the user presses "Retry"', async () => {
  await lostSegments('Lost twice');
  const recordingUpload = {
    recordingUploadId: 'any',
    status: 'RECORDING_UPLOAD_STATUS_FINALIZING',
  };
  // Every attempt to add the sound fails as if the service had lost it, so the number of uploads
  // shows when the delivery gives up.
  const add = vi
    .spyOn(momentsApi, 'addMomentSource')
    .mockImplementation(async (_, { asset_id }) => {
      // The service joins the segments of the next upload for a while, so another delivery adds the sound.
      await service.script('POST *:finalize', { status: 200, body: { recordingUpload } });
      const metadata = { asset_state: 'unavailable', asset_id: String(asset_id) };
      throw new ReportedFailure('Lost', { metadata }, 400);
    });
  await activate();
  await expect.poll(items).toMatchObject([{ status: 'failed', uploading: false }]);
  // One upload by the original page and one repetition. A third would mean that the delivery
  // repeats itself without the user.
  expect(await callsTo('segments:initiate')).toHaveLength(2);
  add.mockRestore();
  // With the spy removed, the retry can succeed. There must still be just one moment, because all
  // attempts use the idempotency key of the same fallback.
  expect(await sendItem(items()[0]!)).toBe('SAVED');
  expect(await findMoments('Lost twice')).toHaveLength(1);
});

test('shows a refused recording that exists only in segments, and lets the user try again', async () => {
  await lostSegments('Segments');
  // An expired upload can't be continued, and there is no whole file to replace it. The recording
  // therefore has to wait for the user as a failed item.
  const recordingUpload = { recordingUploadId: 'old', status: 'RECORDING_UPLOAD_STATUS_EXPIRED' };
  await service.script('GET /recording-uploads/*', { status: 200, body: { recordingUpload } });
  await activate();
  await expect
    .poll(items)
    .toMatchObject([{ status: 'failed', lastError: t('errors.saveRecordingFailed') }]);
  expect(await sendItem(items()[0]!)).toBe('SAVED');
  expect(await findMoments('Segments')).toHaveLength(1);
});

/** Closes the page while all of the recording is on the device. Returns the recorded sound. */
async function losePage(recording: TestRecording): Promise<Blob> {
  const recorded = await recording.stop();
  // Waits for the pending writes, so that the returned sound and the stored chunks are the same.
  // Otherwise a comparison could fail for sound that was just in memory.
  await recording.capture.primary.untilWritesEnd();
  await closePage(recording);
  return recorded;
}

/** Records half a second for a new moment, and closes the page. */
async function lostRecording(title: string) {
  // The moment exists before the recording, so the later delivery adds the sound to it and needs
  // no fallback.
  const { id } = await momentsApi.createMoment({ title });
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  return { id, recording, recorded: await losePage(recording) };
}

/**
 * Each test uses a title of its own, so the number of results is the number of moments created for
 * its recording.
 */
const findMoments = async (title: string) =>
  (await momentsApi.listMoments()).moments.filter((moment) => moment.title === title);

test('uploads the recording of a closed page to its moment, without asking the user', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Cut short' });
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  recording.append(new Blob([new Uint8Array(partSizeBytes).fill(7)]));
  // Waits for the first part, so the page closes halfway: one part is already requested, and the
  // rest is still on the device. The next start has to continue that upload.
  await expect.poll(() => callsTo('parts:ticket')).toHaveLength(1);
  await abortableDelay(500);
  const recorded = await losePage(recording);
  // A search for another user must neither show nor deliver this recording. It comes first, so
  // that a wrong delivery would have a chance to happen.
  await activate(somebodyElse);
  expect(items()).toEqual([]);
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
  expect([items(), await heldHere()]).toEqual([[], []]);
});

test('uploads the recording of another window after that window is closed', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Side by side' });
  // The name must be the one on which the application announces new recordings. The channel is
  // opened before the recording starts, because a message isn't kept for later listeners.
  const windows = new BroadcastChannel('vorlane-recording-added');
  const told = new Promise((resolve) => (windows.onmessage = resolve));
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  const recorded = await recording.stop();
  await recording.capture.primary.untilWritesEnd();
  // Turns this page into the second window: it gets a new period of the same user and knows
  // nothing of the capture, whose claim is still held.
  resetSession();
  beginPeriod(me);
  // A channel doesn't receive its own messages, but other channels of the same name do, even in
  // the same page. Repeating the announcement thus reaches the application's listener.
  windows.postMessage(((await told) as MessageEvent).data);
  await expect.poll(() => awaitedCaptures().size).toBe(1);
  // Releasing the claim has the effect of closing the first window. The second one was waiting for
  // that, as the poll above has made sure, and may now deliver.
  await recording.capture.claim.release();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
});

/** Skips the half minute before the device is searched again. */
async function untilNextLook(work: () => Promise<unknown>) {
  // The timeouts are replaced before `work` runs, so that the timer which it sets for the next
  // search belongs to the fake clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  await work();
  vi.advanceTimersByTime(30_000);
  // Later polls need real timeouts. The call in `onTestFinished` covers the case that `work`
  // throws before this line.
  vi.useRealTimers();
}

test('uploads the recording of a closed page even if the first search fails', async () => {
  const { id, recorded } = await lostRecording('Slow disk');
  // Just the first search fails. The one after the skipped half minute reads the real store and
  // finds the recording.
  vi.spyOn(recordings, 'getAll').mockRejectedValueOnce(new Error('No answer'));
  await untilNextLook(activate);
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
});

test('uploads the pieces when the database responds again, without asking the user', async () => {
  const { id, recorded } = await lostRecording('Silent for a while');
  // Must be read before the spy replaces the method, because the first call is passed on to the
  // original.
  const { getMultipartParts } = storedPieces;
  const silence = vi
    .spyOn(storedPieces, 'getMultipartParts')
    .mockRejectedValue(new SilentDatabaseError('No answer'))
    // The first call succeeds, so that the recording is prepared for the upload.
    .mockImplementationOnce(getMultipartParts);
  await activate();
  // The first call succeeds, so more than two calls mean that the database has failed to answer at
  // least twice before it recovers.
  await expect.poll(() => silence.mock.calls.length).toBeGreaterThan(2);
  silence.mockRestore();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
});

test('schedules another attempt if the copy cannot be read', async () => {
  const { recording } = await lostRecording('Busy device');
  const { localId } = recording.capture;
  vi.spyOn(recordings, 'get').mockRejectedValue(new Error('No answer'));
  // The error reaches the caller, but the recording must not be forgotten: a timer has to be set
  // even though the state of the copy is unknown.
  await expect(deliver(localId)).rejects.toThrow('No answer');
  expect([...deliveryTimers().keys()]).toContain(localId);
});

test('deletes the copy of a saved recording later if the first deletion fails', async () => {
  await lostRecording('Slow to delete');
  const deletion = vi.spyOn(storedFiles, 'delete').mockRejectedValueOnce(new Error('No answer'));
  await untilNextLook(async () => {
    await activate();
    const isToldToWait = () => deletion.mock.calls.length > 0 && deliveryTimers().size > 0;
    // The clock may be moved forward only after the deletion has failed and the timer exists.
    // `nextTime` gives 30 seconds for a copy whose moment already has the sound, which is the time
    // that `untilNextLook` skips.
    await vi.waitUntil(isToldToWait, { timeout: 60_000 });
  });
  await expect.poll(heldHere).toEqual([]);
});

test('uploads the whole file of a closed page if the service refuses the pieces', async () => {
  const { id } = await momentsApi.createMoment({ title: 'In one piece' });
  const refusal = { code: 'RECORDING_UPLOAD_CONFLICT', retry: { retryable: false } };
  // The refusal isn't retryable and is given 99 times, so trying again with pieces can't succeed.
  // The closed page has left no whole file, so one has to be made from the chunks.
  await service.script('POST /recording-uploads', { status: 409, body: refusal }, 99);
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  const recorded = await losePage(recording);
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
  expect([items(), await heldHere()]).toEqual([[], []]);
});

test('compresses the file of a closed page if it is too large for a single upload', async () => {
  const { id, recording } = await lostRecording('Two hours');
  const file = await longRawSound();
  const { localId } = recording.capture;
  // Uses the id of the existing recording, so the large file belongs to the same copy as its
  // pieces.
  await keepFile({ localId, ownerId: me, momentId: id, file, durationSec: 1 });
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  // Neither the recorded nor the raw sound has this type, so it shows that the file was compressed
  // on its way.
  expect((await soundOf(id)).type).toBe('audio/mpeg');
});

test('keeps the whole file of a recording that another window has just prepared for the upload', async () => {
  const { recording } = await lostRecording('Found twice');
  const { localId } = recording.capture;
  const release = await holdLock(captureLock(localId));
  // Not awaited, because the preparation can't go on until the lock is released. In between, the
  // test does the work of the other window.
  const prepared = prepareLeftRecording(localId);
  const found = (await recordings.get(localId))!;
  await keepPiecesAsFile((await sealLeftRecording(found))!);
  // The other window has uploaded the only part.
  const [part] = await storedPieces.getMultipartParts(localId);
  // Without its `blob`, the part can't give its bytes back. If the waiting preparation now
  // discarded the stored file, no complete sound would be left on the device.
  await storedPieces.putMultipartPart({ ...part!, blob: undefined, phase: 'UPLOADED' });
  release();
  await prepared;
  expect(await recordings.get(localId)).toMatchObject({ localBackupDurable: true });
});

test('does not save a recording twice if its page is closed while the copy is being deleted', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Saved once' });
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  const finishing = recording.capture.stop();
  const recorded = await recording.stop();
  // The sound is already in the moment when the deletion fails, so the next start finds a copy of
  // a saved recording. It has to delete this copy, not add the sound again.
  vi.spyOn(storedFiles, 'delete').mockRejectedValueOnce(new Error('The page is gone'));
  // This sets the target. Without a target, the recording stays on the device.
  await keepWholeFile(finishing, id);
  await finishing.complete();
  resetSession();
  await activate();
  await expect.poll(heldHere).toEqual([]);
  await expectSame(await soundOf(id), recorded);
});

test('uploads a recording that was interrupted by a sign-out when its user is back', async () => {
  const recording = await startRecording({ ownerId: me, target: titled('Signed out') });
  await abortableDelay(700);
  // The session ends while the recorder is still running. The sound recorded until the stop has to
  // be kept for its owner and must not be sent.
  resetSession();
  const finishing = recording.capture.stopForRecovery();
  const recorded = await recording.stop();
  await finishing.captureComplete();
  // Empties the list of requests, so the check below covers just what the activation of the other
  // user causes.
  await service.reset();
  await activate(somebodyElse);
  expect([items(), await calls()]).toEqual([[], []]);
  await activate();
  await expect.poll(() => findMoments('Signed out')).toHaveLength(1);
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf((await findMoments('Signed out'))[0]!.id), recorded);
});

test('uploads a recording only once if its user is back before it is written', async () => {
  const recording = await startRecording({ ownerId: me, target: titled('Back at once') });
  // Keeps the chunks in memory, so the user can come back while the stored recording is still
  // incomplete.
  const full = vi.spyOn(storedPieces, 'putPrimaryChunk').mockRejectedValue(new Error('full'));
  await abortableDelay(500);
  resetSession();
  const finishing = recording.capture.stopForRecovery();
  // Not awaited, because the search has to overlap with the writing of the chunks. Both could lead
  // to a delivery, and together they must create a single moment.
  const looking = activate();
  const recorded = await recording.stop();
  full.mockRestore();
  await finishing.captureComplete();
  await looking;
  await expect.poll(() => recordings.getAll()).toEqual([]);
  const moments = await findMoments('Back at once');
  expect(moments).toHaveLength(1);
  await expectSame(await soundOf(moments[0]!.id), recorded);
});

test('loses nothing on a full disk while the page is open', async () => {
  const onPersistenceError = vi.fn<() => void>();
  const target = titled('Full');
  const recording = await startRecording({ ownerId: me, onPersistenceError, target });
  const disk = fillDisk();
  await abortableDelay(500);
  const { finishing, recorded } = await finish(recording);
  expect(onPersistenceError).toHaveBeenCalled();
  // The capture reports that it couldn't store everything, yet the page still has the complete
  // sound in memory, as the next line checks.
  await expect(finishing.captureComplete()).rejects.toBeInstanceOf(SegmentedRecordingCaptureError);
  await expectSame(await finishing.localRecording(), recorded);
  disk.mockRestore();
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  const [moment] = await findMoments('Full');
  const seconds = await secondsIn(await soundOf(moment!.id));
  // Compares seconds instead of bytes, and allows a tenth of a second less, so the uploaded file
  // may be built differently from the recorded one.
  expect(seconds).toBeGreaterThan((await secondsIn(recorded)) - 0.1);
});

test('uploads a recording from memory if the disk is still full when its user is back', async () => {
  const recording = await startRecording({ ownerId: me, target: titled('Still full') });
  // The disk isn't made writable again in this test, so the sound can come just from the memory of
  // the page.
  fillDisk();
  await abortableDelay(500);
  resetSession();
  const finishing = recording.capture.stopForRecovery();
  const recorded = await recording.stop();
  await expect(finishing.captureComplete()).rejects.toBeInstanceOf(SegmentedRecordingCaptureError);
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  const moments = await findMoments('Still full');
  expect(moments).toHaveLength(1);
  await expectSame(await soundOf(moments[0]!.id), recorded);
});

test('uploads the recording of a closed page from a full disk', async () => {
  const { id, recorded } = await lostRecording('No room at all');
  // The chunks were written before the disk became full. The delivery can still read them, and
  // must not depend on storing anything new.
  fillDisk();
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
});

test('does not store a whole file that ends before the recording', async () => {
  const { recording } = await lostRecording('With a gap');
  const { capture } = recording;
  const { localId } = capture;
  // The segment ends at 60,000 + 10,000 = 70,000 ms, while the chunks hold about half a second. A
  // file made from them would lack the end of the recording, so none may be stored.
  const afterGap = { localId, sequence: 1, startOffsetMs: 60_000, candidateDurationMs: 10_000 };
  vi.spyOn(storedPieces, 'getSegments').mockResolvedValue([afterGap as never]);
  await keepPiecesAsFile(capture.copy);
  expect(await storedFiles.getAll()).toEqual([]);
});

test('does not add a recording twice if the disk was too full to store that it was uploaded', async () => {
  const { id, recording, recorded } = await lostRecording('Room again');
  // The closed page had more of the recording in memory than on the disk.
  const whole = new File([recorded, recorded], recording.capture.copy.filename, recorded);
  // Adds a file with the same name but twice the sound. `isInMoment` accepts a source that is at
  // least as large, so the shorter copy on the device counts as saved and is just deleted.
  await addRecordedAudio(id, await momentAssetsApi.uploadMomentAsset(whole, 'audio'));
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  expect((await soundOf(id)).size).toBe(whole.size);
});

test('finds a recording in its moment by its name and a size that is at least as large', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Two parts' });
  const file = new File(['sound'], 'recording-1.webm', { type: 'audio/webm' });
  await addRecordedAudio(id, await momentAssetsApi.uploadMomentAsset(file, 'audio'));
  const has = (name: string, size: number) => isInMoment(id, { name, size });
  // The content 'sound' has 5 bytes. Sizes 4 and 5 are found, whereas 6 would mean that the device
  // has more than the moment. The last check has a matching size but another name, which belongs
  // to a different part.
  expect(await has(file.name, 4)).toBe(true);
  expect(await has(file.name, 5)).toBe(true);
  expect(await has(file.name, 6)).toBe(false);
  expect(await has('recording-2.webm', 5)).toBe(false);
});

test('deletes a recording from a full disk', async () => {
  const { capture, stop } = await startRecording({ ownerId: me });
  await stop();
  // Removing a recording frees room, so it must work even when nothing can be written, for example
  // a mark that the deletion is pending.
  fillDisk();
  await deleteWithUpload(capture.localId);
  expect(await recordings.getAll()).toEqual([]);
});

test('leaves no gap after the disk has refused a chunk', async () => {
  const recording = await startRecording({ ownerId: me });
  const full = new DOMException('The disk is full', 'QuotaExceededError');
  const disk = vi.spyOn(storedPieces, 'putPrimaryChunk');
  // Two refusals in a row, so the chunk is refused even when it is tried a second time. Later
  // chunks must not take its place.
  disk.mockRejectedValueOnce(full).mockRejectedValueOnce(full);
  await abortableDelay(500);
  const recorded = await losePage(recording);
  const kept = await storedPieces.getPrimaryChunks(recording.capture.localId);
  // Joins the chunks in the order in which the store returns them, so a lost, repeated or
  // misplaced chunk changes the hash.
  await expectSame(new Blob(kept.map(({ blob }) => blob)), recorded);
});

test('writes a chunk again if the browser drops the connection to the database for a moment', async () => {
  const onPersistenceError = vi.fn();
  const recording = await startRecording({ ownerId: me, onPersistenceError });
  const lost = new DOMException('Connection to Indexed Database server lost', 'UnknownError');
  vi.spyOn(storedPieces, 'putPrimaryChunk').mockRejectedValueOnce(lost);
  // Continues the recording beyond the chunk whose write has failed, so there are later writes
  // that could overtake it.
  await expect.poll(() => recording.capture.primary.sequence).toBeGreaterThan(1);
  await recording.stop();
  await recording.capture.primary.untilWritesEnd();
  expect(recording.capture.primary.unwritten.size).toBe(0);
  // A connection that is lost for a moment is no reason to alarm the page, in contrast to a full
  // disk, because the repeated write succeeds.
  expect(onPersistenceError).not.toHaveBeenCalled();
});

test('does not touch a recording that another window is making', async () => {
  const { capture, stop } = await startRecording({ ownerId: me });
  await stop();
  // This is a second window of the same user. The first one still holds the lock.
  resetSession();
  await activate();
  expect(await recordings.get(capture.localId)).toMatchObject({
    phase: 'CAPTURING',
  });
  expect(items()).toEqual([]);
});

/** Skips short waits. Returns a function that sets the clock forward by two minutes. */
function skipPauses(): () => void {
  skipWaits(1000);
  skipWaits(2000);
  // The original function must be saved before the spy is installed. Otherwise the replacement
  // would call itself without end.
  const { now } = Date;
  let skipped = 0;
  vi.spyOn(Date, 'now').mockImplementation(() => now() + skipped);
  // The steps add up on top of the running clock: after three calls, it is 384 seconds ahead. This
  // makes stored times such as `nextRetryAt` pass without waiting.
  return () => void (skipped += 128_000);
}

test.each([
  ['the service never joins the parts', 'POST *multipart:complete', { status: 503 }],
  ['the service never accepts parts', 'POST *multipart:initiate', { status: 503 }],
  ['the network never transmits the parts', 'PUT /objects/*', { drop: 'request' }],
] as const)('uploads the whole file if %s', async (_, call, fault) => {
  const { id } = await momentsApi.createMoment({ title: 'In one piece at last' });
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  // The count is far above the number of attempts, so the fault lasts to the end. The whole file
  // has to arrive although the pieces still can't.
  await service.script(call, fault, 9999);
  const { finishing, recorded } = await finish(recording);
  const { localId } = finishing;
  await finishing.captureComplete();
  await keepWholeFile(finishing, id);
  // The clock is changed after the recording has ended and its file is stored, so the jumps don't
  // affect the capture.
  const skip = skipPauses();
  const tryAgain = () => {
    skip();
    return deliver(localId);
  };
  // Each poll moves the clock and delivers once more, so the failed rounds add up until `nextStep`
  // gives up the pieces and chooses the whole file.
  await expect.poll(tryAgain).toMatchObject({ outcome: 'SAVED', momentId: id });
  // The upload of the pieces is ended exactly once. Leaving it open could let the service still
  // join them and produce a second sound.
  expect(await callsTo(':abort')).toHaveLength(1);
  await expectSame(await soundOf(id), recorded);
});

test('uploads a recording once if its moment needs the sound while the pieces are being uploaded', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Impatient' });
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  await service.script('PUT /objects/*', { status: 503 }, 99);
  const { finishing, recorded } = await finish(recording);
  await keepWholeFile(finishing, id);
  // Someone is waiting for this sound, so the failure is passed on to the caller instead of just
  // planning a later attempt. The recording itself stays on the device.
  await expect(sendRecordingOfMoment(id)).rejects.toThrow('fetch');
  await service.reset();
  expect(await sendRecordingOfMoment(id)).toBe('SAVED');
  await expectSame(await soundOf(id), recorded);
  expect([items(), await recordings.getAll()]).toEqual([[], []]);
});

test('asks the user for a new moment if the old one was deleted', async () => {
  const managed = { segmentId: 'one', mediaStartMs: 0n, mediaEndMs: 0n };
  const { id } = await momentsApi.createMoment({ title: 'Deleted soon' });
  // Keeps the recording from being uploaded, so it is still on the device when its target changes.
  await service.script('POST *recording-uploads', { status: 503 }, 9);
  const recording = await startRecording({
    ownerId: me,
    target: { momentId: id },
    managed: { id: 'managed', segment: () => managed },
  });
  await abortableDelay(500);
  const finishing = recording.capture.stopForRecovery();
  await recording.stop();
  await finishing.captureComplete();
  await expect.poll(items).toMatchObject([{ requiresNewMomentConfirmation: false }]);
  const moment = { title: 'Saved', occurredAt: '2026-03-05T10:00:00Z' };
  // The change of the target is called directly, with the id of the managed recording. The moment
  // itself isn't deleted here.
  const retarget = () => retargetSegmentedRecordingFromDeletedMoment(me, 'managed', id, moment);
  expect(await retarget()).toBe(true);
  expect(items()).toMatchObject([{ requiresNewMomentConfirmation: true }]);
  await recordings.change(items()[0]!.id, () => ({ newMomentConfirmed: true }));
  // A repeated call must keep the user's decision.
  expect(await retarget()).toBe(true);
  expect(items()).toMatchObject([{ requiresNewMomentConfirmation: false }]);
});

test('uploads a recording when the network is back', async () => {
  const recording = await startRecording({ ownerId: me });
  await abortableDelay(500);
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  // `onLine` is just what the browser reports, so the requests have to be dropped as well to
  // imitate a network that is really gone.
  await service.script('* /recording-uploads*', { drop: 'request' }, 99);
  const { finishing } = await finish(recording);
  await finishing.captureComplete();
  expect(await deliver(finishing.localId)).toMatchObject({ outcome: 'LATER' });
  await service.reset();
  // Has to change before the event. A delivery started by the event would otherwise still see an
  // offline device and answer 'LATER'.
  online.mockReturnValue(true);
  window.dispatchEvent(new Event('online'));
  await expect.poll(() => recordings.getAll()).toEqual([]);
});

test('returns the id of the moment even after the recording has been delivered', async () => {
  const recording = await startRecording({ ownerId: me });
  await abortableDelay(500);
  const { finishing } = await finish(recording);
  const momentId = await untilSaved(finishing);
  // The copy has been deleted by now, so the second call can't read the id from the device and
  // must still give the same answer.
  expect(await untilSaved(finishing)).toBe(momentId);
});

test('uploads a file in parts if it is too large for a single upload', async () => {
  const file = new File([new Uint8Array(9 * 1024 * 1024).fill(3)], 'long.webm', {
    type: 'audio/webm',
  });
  const { id } = await momentsApi.createMoment({ title: 'Long' });
  const { localId } = await keepFile({ ownerId: me, momentId: id, file, durationSec: 60 });
  // Cuts the file directly, without waiting for `nextStep` to ask for it. With parts of 8 MiB, 9
  // MiB give two: one of 8 MiB and one of 1 MiB, hence the two tickets below.
  await cutFile(new RecordingWork(localId), (await recordings.get(localId))!);
  expect(await deliver(localId)).toMatchObject({ outcome: 'SAVED', momentId: id });
  expect(await callsTo('parts:ticket')).toHaveLength(2);
  await expectSame(await soundOf(id), file);
  expect([items(), await heldHere()]).toEqual([[], []]);
});

test('keeps the stored pieces if the disk refuses the whole file', async () => {
  const { recording } = await lostRecording('Both or none');
  const { localId } = recording.capture;
  const file = new File([new Uint8Array(9)], 'long.webm', { type: 'audio/webm' });
  vi.spyOn(storedFiles, 'put').mockRejectedValue(new Error('No room'));
  // Succeeds although the store refuses the file, so the copy can name a file that isn't on the
  // disk.
  await keepFile({ localId, ownerId: me, file, durationSec: 60 });
  const cut = cutFile(new RecordingWork(localId), (await recordings.get(localId))!);
  await expect(cut).rejects.toThrow('No room');
  // The pieces may be replaced only once the whole file is stored. Until then, they are the one
  // copy that survives the closing of the page.
  expect(await storedPieces.getPrimaryChunks(localId)).not.toEqual([]);
});

test('does not upload a recording that another window is delivering', async () => {
  const { localId } = await keepFile({
    ownerId: me,
    file: new File(['long'], 'long.webm', { type: 'audio/webm' }),
    durationSec: 2,
    fallbackMoment: titled('Delivered').fallback,
  });
  // Takes the place of the other window's delivery. While the lock is held, this window has to
  // step back without touching the copy.
  const release = await holdLock(syncLock(localId));
  expect(await deliver(localId)).toMatchObject({ outcome: 'LATER' });
  await storedFiles.delete(fileIdOf(localId));
  // Removes the file and the record as the other window would after saving. The next delivery
  // finds no copy, and must report the recording as saved without sending it again.
  await storedPieces.replace(localId);
  release();
  expect(await deliver(localId)).toMatchObject({ outcome: 'SAVED' });
  expect(await callsTo('uploads:initiate')).toEqual([]);
});
