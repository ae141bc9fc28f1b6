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
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import type { SegmentedRecordingFinish } from '../capture/captureFinish.ts';
import { closePage, startRecording, type TestRecording } from '../capture/testRecording.ts';
import { sealLeftRecording } from '../recovery/sealLeft.ts';
import { activateRecordingUploadRecoveries } from '../recovery/unsentRecordings.ts';
import { SegmentedRecordingCaptureError, SilentDatabaseError } from '../copies/failures.ts';
import { storedFiles } from '../copies/fileDatabase.ts';
import { fileIdOf } from '../copies/fileIds.ts';
import { recordings } from '../copies/copyStore.ts';
import { keepFile } from '../copies/keepFile.ts';
import { partSizeBytes } from '../copies/limits.ts';
import { syncLock } from '../copies/locks.ts';
import { useRecordingUploadRecoveryNotices } from '../copies/notices.ts';
import { beginPeriod, currentPeriod } from '../copies/period.ts';
import { storedPieces } from '../copies/piecesDatabase.ts';
import { clearDevice, fillDisk, heldHere } from '../copies/testDevice.ts';
import { cutFile } from './cutFile.ts';
import { deliver } from './deliver.ts';
import { discardRecording } from './discard.ts';
import { keepPiecesAsFile } from './keepPiecesAsFile.ts';
import { retargetSegmentedRecordingFromDeletedMoment } from './lostMoment.ts';
import { addRecordedAudio, isInMoment } from './recordedMoment.ts';
import { RecordingWork } from './recordingWork.ts';
import { cancelDelivery } from './schedule.ts';
import { sendItem, sendRecordingOfMoment } from './sendNow.ts';
import { longRawSound } from './testRawSound.ts';

let me: number;
const somebodyElse = 999_999;
const items = () => useRecordingUploadRecoveryNotices.getState().items;
const calls = async () => (await service.requests()).map(({ call }) => call);
const callsTo = async (end: string) => (await calls()).filter((call) => call.endsWith(end));

/** As the start of the application does it for whoever is signed in. */
const activate = (userId = me) => activateRecordingUploadRecoveries(userId);

beforeEach(async () => {
  await service.reset();
  resetSession();
  storeTokens(await service.signIn('new@example.com'));
  me = accessTokenUserId()!;
  await clearDevice();
  await activate();
  return () => vi.restoreAllMocks();
});

/** What the moment plays. */
async function soundOf(momentId: number): Promise<Blob> {
  const { sources } = await momentsApi.getMoment(momentId);
  expect(sources).toHaveLength(1);
  const { download_url } = await momentAssetsApi.getMomentAssetDownload(sources[0]!.asset_id!);
  return (await fetch(download_url)).blob();
}

async function expectSame(one: Blob, other: Blob): Promise<void> {
  expect(one.size).toBe(other.size);
  expect(await hashBlobSha256(one)).toBe(await hashBlobSha256(other));
}

const titled = (title: string) => ({
  fallback: { title, occurredAt: '2026-03-05T10:00:00Z', idempotencyKey: randomUuid() },
});

const secondsIn = async (sound: Blob): Promise<number> =>
  (await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(await sound.arrayBuffer())).duration;

async function finish({ capture, stop }: TestRecording) {
  const finishing = capture.stop();
  const recorded = await stop();
  await finishing.sealPrimary();
  await finishing.setTarget({ realtimeFinalized: false });
  return { finishing, recorded };
}

/** The moment that the recording has reached. */
async function untilSaved(finishing: SegmentedRecordingFinish): Promise<number> {
  const { momentId } = await finishing.complete();
  expect(momentId).toBeTypeOf('number');
  return momentId!;
}

/** Keeps it as one file beside the pieces, as the recorder does at the end. */
async function keepWholeFile(finishing: SegmentedRecordingFinish, momentId: number) {
  const file = await finishing.localRecording();
  await finishing.keepFile({ momentId, file, durationSec: 1, isUnderWay: true });
  await finishing.setTarget({ momentId, realtimeFinalized: false });
}

test('a recording is in its moment, byte for byte, and no longer on the device', async () => {
  const recording = await startRecording({ ownerId: me });
  await abortableDelay(500);
  // More than a part, which leaves while the recording goes on.
  recording.append(new Blob([new Uint8Array(partSizeBytes).fill(7)]));
  await expect.poll(() => callsTo('parts:ticket')).toHaveLength(1);
  const { localId } = recording.capture;
  const [part] = await storedPieces.getMultipartParts(localId);
  const firstLeft = async () => (await storedPieces.getPrimaryChunks(localId))[0]?.sequence;
  await expect.poll(firstLeft).toBe(part!.lastPrimarySequence! + 1);
  await abortableDelay(500);
  const { finishing, recorded } = await finish(recording);
  const momentId = await untilSaved(finishing);
  await expectSame(await soundOf(momentId), recorded);
  expect(await recordings.getAll()).toEqual([]);
  expect(await storedPieces.getMultipartParts(finishing.localId)).toEqual([]);
});

test('the whole file of a recording whose device was cleared meanwhile is kept at once', async () => {
  // Nobody has noticed yet that its record is gone.
  vi.spyOn(window, 'setInterval').mockReturnValue(0 as never);
  const { capture, stop } = await startRecording({ ownerId: me });
  await abortableDelay(500);
  const finishing = capture.stop();
  const recorded = await stop();
  await finishing.captureComplete();
  await storedPieces.replace(capture.localId);
  const { id: momentId } = await momentsApi.createMoment({ title: 'Cleared' });
  const file = new File([recorded], 'talk.webm', recorded);
  await finishing.keepFile({ momentId, file, durationSec: 1, isUnderWay: true });
  await finishing.setTarget({ momentId, realtimeFinalized: false });
  expect(await untilSaved(finishing)).toBe(momentId);
  await expectSame(await soundOf(momentId), recorded);
});

test('a part whose answer was lost is not sent twice', async () => {
  const recording = await startRecording({ ownerId: me });
  await abortableDelay(500);
  await service.script('PUT /objects/*', { drop: 'answer' }, 3);
  const { finishing, recorded } = await finish(recording);
  const momentId = await untilSaved(finishing);
  await expectSame(await soundOf(momentId), recorded);
  expect(await callsTo('parts:ticket')).toHaveLength(1);
});

test('a service that says nothing when it is to join the parts is asked again', async () => {
  const recording = await startRecording({ ownerId: me });
  await abortableDelay(500);
  const recordingUpload = { recordingUploadId: 'silent' };
  await service.script('POST *multipart:complete', { status: 200, body: { recordingUpload } });
  await service.script('GET /recording-uploads/*', { status: 200, body: { recordingUpload } });
  const { finishing, recorded } = await finish(recording);
  const momentId = await untilSaved(finishing);
  await expectSame(await soundOf(momentId), recorded);
});

test('an upload that the service has forgotten begins anew', async () => {
  const recording = await startRecording({ ownerId: me, target: titled('Forgotten') });
  await abortableDelay(500);
  await service.script('POST *multipart:complete', { status: 503 }, 9);
  const { finishing, recorded } = await finish(recording);
  await finishing.captureComplete();
  await deliver(finishing.localId).catch(() => {});
  // The next pass would come by itself, and between the two changes on a busy machine.
  cancelDelivery(finishing.localId);
  await service.reset();
  await recordings.change(finishing.localId, () => ({
    recordingUploadId: 'gone',
  }));
  const momentId = await untilSaved(finishing);
  await expectSame(await soundOf(momentId), recorded);
});

test('when the parts cannot be used, the segments make the same recording', async () => {
  let mediaEndMs = 0n;
  let segmentId = 'first';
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
  await service.script('POST *multipart:complete', {
    status: 409,
    body: { code: 'RECORDING_UPLOAD_CONFLICT' },
  });
  const { finishing } = await finish(recording);
  const momentId = await untilSaved(finishing);
  expect(await callsTo('segments:initiate')).toHaveLength(2);
  expect((await soundOf(momentId)).size).toBeGreaterThan(1000);
});

test('a segment whose answer was lost is there, and one that was recorded meanwhile goes with it', async () => {
  const managed = { segmentId: 'one', mediaStartMs: 0n, mediaEndMs: 0n };
  const recording = await startRecording({
    ownerId: me,
    managed: { id: 'managed', segment: () => managed },
  });
  const { capture } = recording;
  const { localId } = capture;
  await recordings.change(localId, () => ({ uploadMode: 'SEGMENTS' }));
  await abortableDelay(1200);
  capture.pause();
  capture.resume();
  await expect.poll(() => storedPieces.getSegments(localId)).toHaveLength(1);
  await service.hold('POST *segments:initiate');
  const pass = deliver(localId);
  await expect.poll(() => callsTo('segments:initiate')).toHaveLength(1);
  await abortableDelay(1200);
  const { finishing } = await finish(recording);
  await finishing.captureComplete();
  // The object store refuses what it has taken already.
  await service.script('POST /objects/', { drop: 'answer' });
  await service.release();
  await pass;
  await untilSaved(finishing);
});

test('what is left in segments alone is shown to its user when the service refuses it, who can try again', async () => {
  const managed = { segmentId: 'one', mediaStartMs: 0n, mediaEndMs: 0n };
  const recording = await startRecording({
    ownerId: me,
    target: titled('Segments'),
    managed: { id: 'managed', segment: () => managed },
  });
  await abortableDelay(1200);
  recording.capture.pause();
  await expect.poll(() => storedPieces.getSegments(recording.capture.localId)).toHaveLength(1);
  await losePage(recording);
  vi.spyOn(storedPieces, 'getPrimaryChunks').mockResolvedValue([]);
  const recordingUpload = { recordingUploadId: 'old', status: 'RECORDING_UPLOAD_STATUS_EXPIRED' };
  await service.script('GET /recording-uploads/*', { status: 200, body: { recordingUpload } });
  await activate();
  await expect
    .poll(items)
    .toMatchObject([{ state: 'ACTION_REQUIRED', lastError: t('errors.saveRecordingFailed') }]);
  expect(await sendItem(items()[0]!)).toBe('SAVED');
  expect(await findMoments('Segments')).toHaveLength(1);
});

/** Closes the page with all of the recording still on the device. Returns what was recorded. */
async function losePage(recording: TestRecording): Promise<Blob> {
  const recorded = await recording.stop();
  await recording.capture.primary.settle();
  await closePage(recording);
  return recorded;
}

/** Half a second that was recorded for a moment of this title, by a page that is gone. */
async function lostRecording(title: string) {
  const { id } = await momentsApi.createMoment({ title });
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  return { id, recording, recorded: await losePage(recording) };
}

const findMoments = async (title: string) =>
  (await momentsApi.listMoments()).moments.filter((moment) => moment.title === title);

test('what a lost page has recorded goes into the moment that it was recorded for, and nobody is asked', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Cut short' });
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  recording.append(new Blob([new Uint8Array(partSizeBytes).fill(7)]));
  await expect.poll(() => callsTo('parts:ticket')).toHaveLength(1);
  await abortableDelay(500);
  const recorded = await losePage(recording);
  await activate(somebodyElse);
  expect(items()).toEqual([]);
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
  expect([items(), await heldHere()]).toEqual([[], []]);
});

test('a window that was open before a recording began in another one sends what that leaves', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Side by side' });
  const windows = new BroadcastChannel('vorlane-recording-added');
  const told = new Promise((resolve) => (windows.onmessage = resolve));
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  const recorded = await recording.stop();
  await recording.capture.primary.settle();
  resetSession();
  beginPeriod(me);
  windows.postMessage(((await told) as MessageEvent).data);
  await expect.poll(() => currentPeriod().elsewhere.size).toBe(1);
  await recording.capture.claim.release();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
});

/** Lets the half minute pass after which the device is looked through again. */
async function untilNextLook(work: () => Promise<unknown>) {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  await work();
  vi.advanceTimersByTime(30_000);
  vi.useRealTimers();
}

test('what a lost page has recorded is sent also when the device first takes too long to look it up', async () => {
  const { id, recorded } = await lostRecording('Slow disk');
  vi.spyOn(recordings, 'getAll').mockRejectedValueOnce(new Error('No answer'));
  await untilNextLook(activate);
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
});

test('pieces that a silent device keeps to itself are sent once it answers, and nobody is asked', async () => {
  const { id, recorded } = await lostRecording('Silent for a while');
  const { getMultipartParts } = storedPieces;
  const silence = vi
    .spyOn(storedPieces, 'getMultipartParts')
    .mockRejectedValue(new SilentDatabaseError('No answer'))
    // Just after they were made ready.
    .mockImplementationOnce(getMultipartParts);
  await activate();
  await expect.poll(() => silence.mock.calls.length).toBeGreaterThan(2);
  silence.mockRestore();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
});

test('a recording that cannot be looked up now has another try', async () => {
  const { recording } = await lostRecording('Busy device');
  const { localId } = recording.capture;
  vi.spyOn(recordings, 'get').mockRejectedValue(new Error('No answer'));
  await expect(deliver(localId)).rejects.toThrow('No answer');
  expect([...currentPeriod().timers.keys()]).toContain(localId);
});

test('a saved recording leaves the device also when that first refuses to delete it', async () => {
  await lostRecording('Slow to delete');
  const deletion = vi.spyOn(storedFiles, 'delete').mockRejectedValueOnce(new Error('No answer'));
  await untilNextLook(async () => {
    await activate();
    const isToldToWait = () => deletion.mock.calls.length > 0 && currentPeriod().timers.size > 0;
    await vi.waitUntil(isToldToWait, { timeout: 60_000 });
  });
  await expect.poll(heldHere).toEqual([]);
});

test('what a lost page has recorded is sent whole where the service takes no pieces, and nobody is asked', async () => {
  const { id } = await momentsApi.createMoment({ title: 'In one piece' });
  const refusal = { code: 'RECORDING_UPLOAD_CONFLICT', retry: { retryable: false } };
  await service.script('POST /recording-uploads', { status: 409, body: refusal }, 99);
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  const recorded = await losePage(recording);
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
  expect([items(), await heldHere()]).toEqual([[], []]);
});

test('the copy of a lost page is sent although it is too long to be sent whole as it is', async () => {
  const { id, recording } = await lostRecording('Two hours');
  const file = await longRawSound();
  const { localId } = recording.capture;
  await keepFile({ localId, ownerId: me, momentId: id, file, durationSec: 1 });
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  expect((await soundOf(id)).type).toBe('audio/mpeg');
});

test('a recording that two windows find at once is not taken for empty', async () => {
  const { id, recording, recorded } = await lostRecording('Found twice');
  const { localId } = recording.capture;
  const found = (await recordings.get(localId))!;
  const parts = await storedPieces.getMultipartParts(localId);
  await sealLeftRecording(found);
  // This window has read so much before the other one moved the seconds into a part.
  vi.spyOn(recordings, 'getAll').mockResolvedValueOnce([found]);
  vi.spyOn(storedPieces, 'getMultipartParts').mockResolvedValueOnce(parts);
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
});

test('a page that is lost while its saved recording leaves the device does not save it twice', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Saved once' });
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  const finishing = recording.capture.stop();
  const recorded = await recording.stop();
  vi.spyOn(storedFiles, 'delete').mockRejectedValueOnce(new Error('The page is gone'));
  // Only then may it leave.
  await keepWholeFile(finishing, id);
  await finishing.complete();
  resetSession();
  await activate();
  await expect.poll(heldHere).toEqual([]);
  await expectSame(await soundOf(id), recorded);
});

test('a part that an earlier version has offered as a moment of its own goes where it was recorded for', async () => {
  const { id, recording, recorded } = await lostRecording('Offered once');
  const { localId } = recording.capture;
  const file = new File([recorded], 'talk.webm', { type: 'audio/webm' });
  await keepFile({ localId, ownerId: me, file, durationSec: 1 });
  const stored = (await storedFiles.get(fileIdOf(localId)))!;
  const { fallback: fallbackMoment } = titled('Talk (partial recording)');
  const offered = {
    momentId: undefined,
    fallbackMoment,
    manualUploadState: 'ACTION_REQUIRED',
  } as const;
  await storedFiles.put({ ...stored, ...offered, partial: true });
  await recordings.change(localId, () => ({
    phase: 'FAILED',
    directFallbackPending: true,
    localBackupSizeBytes: undefined,
  }));
  resetSession();
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
  expect([items(), await heldHere()]).toEqual([[], []]);
});

test('who signs out in the middle finds all of the recording again', async () => {
  const recording = await startRecording({ ownerId: me, target: titled('Signed out') });
  await abortableDelay(700);
  resetSession();
  const finishing = recording.capture.stopForRecovery();
  const recorded = await recording.stop();
  await finishing.captureComplete();
  await service.reset();
  await activate(somebodyElse);
  expect([items(), await calls()]).toEqual([[], []]);
  await activate();
  await expect.poll(() => findMoments('Signed out')).toHaveLength(1);
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf((await findMoments('Signed out'))[0]!.id), recorded);
});

test('who is back before the recording is written finds it once', async () => {
  const recording = await startRecording({ ownerId: me, target: titled('Back at once') });
  const full = vi.spyOn(storedPieces, 'putPrimaryChunk').mockRejectedValue(new Error('full'));
  await abortableDelay(500);
  resetSession();
  const finishing = recording.capture.stopForRecovery();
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

test('a full disk loses nothing that the page still holds', async () => {
  const onPersistenceError = vi.fn<() => void>();
  const target = titled('Full');
  const recording = await startRecording({ ownerId: me, onPersistenceError, target });
  const disk = fillDisk();
  await abortableDelay(500);
  const { finishing, recorded } = await finish(recording);
  expect(onPersistenceError).toHaveBeenCalled();
  await expect(finishing.captureComplete()).rejects.toBeInstanceOf(SegmentedRecordingCaptureError);
  await expectSame(await finishing.localRecording(), recorded);
  disk.mockRestore();
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  const [moment] = await findMoments('Full');
  const seconds = await secondsIn(await soundOf(moment!.id));
  expect(seconds).toBeGreaterThan((await secondsIn(recorded)) - 0.1);
});

test('who is back while the disk is still full has the recording sent from memory', async () => {
  const recording = await startRecording({ ownerId: me, target: titled('Still full') });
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

test('what a lost page has recorded is sent from a disk that takes nothing more', async () => {
  const { id, recorded } = await lostRecording('No room at all');
  fillDisk();
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  await expectSame(await soundOf(id), recorded);
});

test('a file that ends before its recording is not kept for the whole', async () => {
  const { recording } = await lostRecording('With a gap');
  const { capture } = recording;
  const { localId } = capture;
  const afterGap = { localId, sequence: 1, startOffsetMs: 60_000, candidateDurationMs: 10_000 };
  vi.spyOn(storedPieces, 'getSegments').mockResolvedValue([afterGap as never]);
  await keepPiecesAsFile(capture.copy);
  expect(await storedFiles.getAll()).toEqual([]);
});

test('what a lost page has sent from a full disk is not saved once more when there is room', async () => {
  const { id, recording, recorded } = await lostRecording('Room again');
  // In its memory there was more than the disk has taken.
  const whole = new File([recorded, recorded], recording.capture.copy.filename, recorded);
  await addRecordedAudio(id, await momentAssetsApi.uploadMomentAsset(whole, 'audio'));
  await activate();
  await expect.poll(() => recordings.getAll()).toEqual([]);
  expect((await soundOf(id)).size).toBe(whole.size);
});

test('a moment has a recording only in a file of its name that is at least as long', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Two parts' });
  const file = new File(['sound'], 'recording-1.webm', { type: 'audio/webm' });
  await addRecordedAudio(id, await momentAssetsApi.uploadMomentAsset(file, 'audio'));
  const has = (name: string, size: number) => isInMoment(id, { name, size });
  expect(await has(file.name, 4)).toBe(true);
  expect(await has(file.name, 5)).toBe(true);
  expect(await has(file.name, 6)).toBe(false);
  expect(await has('recording-2.webm', 5)).toBe(false);
});

test('a recording can be thrown away to make room on a full disk', async () => {
  const { capture, stop } = await startRecording({ ownerId: me });
  await stop();
  fillDisk();
  await discardRecording(capture.localId);
  expect(await recordings.getAll()).toEqual([]);
});

test('a second that the disk refuses leaves no gap once there is room again', async () => {
  const recording = await startRecording({ ownerId: me });
  const full = new DOMException('The disk is full', 'QuotaExceededError');
  vi.spyOn(storedPieces, 'putPrimaryChunk').mockRejectedValueOnce(full);
  await abortableDelay(500);
  const recorded = await losePage(recording);
  const kept = await storedPieces.getPrimaryChunks(recording.capture.localId);
  await expectSame(new Blob(kept.map(({ blob }) => blob)), recorded);
});

test('another window that records is left alone until it falls silent', async () => {
  const { capture, stop } = await startRecording({ ownerId: me });
  await stop();
  // The same user in a second window: the first one holds the lock.
  resetSession();
  await activate();
  expect(await recordings.get(capture.localId)).toMatchObject({
    phase: 'CAPTURING',
  });
  expect(items()).toEqual([]);
});

/** Gives what lets two minutes pass. */
function skipPauses(): () => void {
  skipWaits(1000);
  skipWaits(2000);
  const { now } = Date;
  let skipped = 0;
  vi.spyOn(Date, 'now').mockImplementation(() => now() + skipped);
  return () => void (skipped += 128_000);
}

test.each([
  ['the service never puts together', 'POST *multipart:complete', { status: 503 }],
  ['the service never begins to take', 'POST *multipart:initiate', { status: 503 }],
  ['a network never lets through', 'PUT /objects/*', { drop: 'request' }],
] as const)('a whole file takes the place of parts that %s', async (_, call, fault) => {
  const { id } = await momentsApi.createMoment({ title: 'In one piece at last' });
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  await service.script(call, fault, 9999);
  const { finishing, recorded } = await finish(recording);
  const { localId } = finishing;
  await finishing.captureComplete();
  await keepWholeFile(finishing, id);
  const skip = skipPauses();
  const tryAgain = () => {
    skip();
    return deliver(localId);
  };
  await expect.poll(tryAgain).toMatchObject({ outcome: 'SAVED', momentId: id });
  expect(await callsTo(':abort')).toHaveLength(1);
  await expectSame(await soundOf(id), recorded);
});

test('a moment that asks for its recording while the pieces are on their way gets it once', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Impatient' });
  const recording = await startRecording({ ownerId: me, target: { momentId: id } });
  await abortableDelay(500);
  await service.script('PUT /objects/*', { status: 503 }, 99);
  const { finishing, recorded } = await finish(recording);
  await keepWholeFile(finishing, id);
  await expect(sendRecordingOfMoment(id)).rejects.toThrow('fetch');
  await service.reset();
  expect(await sendRecordingOfMoment(id)).toBe('SAVED');
  await expectSame(await soundOf(id), recorded);
  expect([items(), await recordings.getAll()]).toEqual([[], []]);
});

test('the recording of a deleted moment waits for the user to say what becomes of it', async () => {
  const managed = { segmentId: 'one', mediaStartMs: 0n, mediaEndMs: 0n };
  const { id } = await momentsApi.createMoment({ title: 'Deleted soon' });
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
  const retarget = () => retargetSegmentedRecordingFromDeletedMoment(me, 'managed', id, moment);
  expect(await retarget()).toBe(true);
  expect(items()).toMatchObject([{ requiresNewMomentConfirmation: true }]);
  await recordings.change(items()[0]!.id, () => ({ newMomentConfirmed: true }));
  // Asking again does not ask the user again.
  expect(await retarget()).toBe(true);
  expect(items()).toMatchObject([{ requiresNewMomentConfirmation: false }]);
});

test('a recording that ends without a network is sent when there is one again', async () => {
  const recording = await startRecording({ ownerId: me });
  await abortableDelay(500);
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  await service.script('* /recording-uploads*', { drop: 'request' }, 99);
  const { finishing } = await finish(recording);
  await finishing.captureComplete();
  expect(await deliver(finishing.localId)).toMatchObject({ outcome: 'LATER' });
  await service.reset();
  online.mockReturnValue(true);
  window.dispatchEvent(new Event('online'));
  await expect.poll(() => recordings.getAll()).toEqual([]);
});

test('whoever waits for a recording learns where it is when somebody else has delivered it', async () => {
  const recording = await startRecording({ ownerId: me });
  await abortableDelay(500);
  const { finishing } = await finish(recording);
  const momentId = await untilSaved(finishing);
  expect(await untilSaved(finishing)).toBe(momentId);
});

test('a file that is too long to be sent at once goes in parts', async () => {
  const file = new File([new Uint8Array(9 * 1024 * 1024).fill(3)], 'long.webm', {
    type: 'audio/webm',
  });
  const { id } = await momentsApi.createMoment({ title: 'Long' });
  const { localId } = await keepFile({ ownerId: me, momentId: id, file, durationSec: 60 });
  await cutFile(new RecordingWork(localId), (await recordings.get(localId))!);
  expect(await deliver(localId)).toMatchObject({ outcome: 'SAVED', momentId: id });
  expect(await callsTo('parts:ticket')).toHaveLength(2);
  await expectSame(await soundOf(id), file);
  expect([items(), await heldHere()]).toEqual([[], []]);
});

test('a long file that only this page has does not take the place of the pieces on the disk', async () => {
  const { recording } = await lostRecording('Both or none');
  const { localId } = recording.capture;
  const file = new File([new Uint8Array(9)], 'long.webm', { type: 'audio/webm' });
  vi.spyOn(storedFiles, 'put').mockRejectedValue(new Error('No room'));
  await keepFile({ localId, ownerId: me, file, durationSec: 60 });
  const cut = cutFile(new RecordingWork(localId), (await recordings.get(localId))!);
  await expect(cut).rejects.toThrow('No room');
  expect(await storedPieces.getPrimaryChunks(localId)).not.toEqual([]);
});

test('a recording that another window delivers is not sent a second time', async () => {
  const { localId } = await keepFile({
    ownerId: me,
    file: new File(['long'], 'long.webm', { type: 'audio/webm' }),
    durationSec: 2,
    fallbackMoment: titled('Delivered').fallback,
  });
  const release = await holdLock(syncLock(localId));
  expect(await deliver(localId)).toMatchObject({ outcome: 'LATER' });
  await storedFiles.delete(fileIdOf(localId));
  await storedPieces.replace(localId);
  release();
  expect(await deliver(localId)).toMatchObject({ outcome: 'SAVED' });
  expect(await callsTo('uploads:initiate')).toEqual([]);
});
