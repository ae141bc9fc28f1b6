/*
 * Checks how whole files are kept on the device, uploaded, added to a moment and deleted again,
 * even if pages close, users change, the disk fills up or another window interferes. The tests put
 * a file on the device with `register` or `keepWhileSent`, often disturb the service, the disk or
 * the network, and then let `deliver`, `retry`, an `online` event or `openAgain` move it on. They
 * judge the result by the notices in `items`, by what `heldHere` still finds, and by the moments
 * on the service. The service and the browser's storage are shared, so `beforeEach` resets both
 * and signs in.
 */
import { randomUuid } from '#base/random.ts';
import { holdLock } from '#base/locks.ts';
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { momentAssetsApi } from '#models/assets/api.ts';
import { PermanentUploadError } from '#models/assets/uploadErrors.ts';
import { momentsApi } from '#models/moments/api.ts';
import { type MomentSource, momentSourceFromAsset } from '#models/moments/moment.ts';
import { onNewMoment } from '#models/moments/newMoments.ts';
import { pendingSummaries } from '#models/moments/pendingSummaries.ts';
import { keptRecordingPrefix } from '#features/continuity/device/storedRecording.ts';
import { ReportedFailure } from '#transport/failures/errors.ts';
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { activateRecordingUploadRecoveries } from '../recovery/unsentRecordings.ts';
import { findRecordingOfMoment } from '../copies/copyCache.ts';
import { storedFiles } from '../copies/fileDatabase.ts';
import { fileIdOf } from '../copies/fileIds.ts';
import { recordings } from '../copies/copyStore.ts';
import {
  keepFile,
  readFileOf,
  setTarget,
  storeFilesAgain,
  type WholeFile,
} from '../copies/keepFile.ts';
import { captureLock, isRecordingCaptureLockHeld, syncLock } from '../copies/locks.ts';
import { useRecordingUploadRecoveryNotices } from '../copies/notices.ts';
import { beginPeriod } from '../copies/period.ts';
import { storedPieces } from '../copies/piecesDatabase.ts';
import type { Copy } from '../copies/copy.ts';
import { clearDevice, fillDisk, heldHere } from '../copies/testDevice.ts';
import { deliver, untilDelivered } from './deliver.ts';
import { deleteRecording } from './deleteRecording.ts';
import { keepWhileSent } from './keepWhileSent.ts';
import { leaveDeletedMoment } from './lostMoment.ts';
import { addRecordedAudio } from './recordedMoment.ts';
import { RecordingWork } from './recordingWork.ts';
import { sendItem } from './sendNow.ts';
import { longRawSound } from './testRawSound.ts';

/**
 * Set anew by `beforeEach`, so it may be read only inside a test or a helper that a test calls.
 */
let me: number;
/**
 * Serves only as an owner of local recordings. Nobody signs in to the service with this id.
 */
const somebodyElse = 999_999;
/**
 * Reads the store at each call, so `expect.poll(items)` sees later changes.
 */
const items = () => useRecordingUploadRecoveryNotices.getState().items;
/**
 * The default sound is 19 bytes long, which two tests compare with the size of the file they read
 * back. `input` replaces whole fields, so a test that passes its own `fallbackMoment` must give
 * the time again as well as the title.
 */
const register = (input: Partial<WholeFile> = {}) =>
  keepFile({
    ownerId: me,
    file: new File(['every second counts'], 'talk.webm', { type: 'audio/webm' }),
    durationSec: 2,
    fallbackMoment: { title: 'Talk', occurredAt: '2026-03-05T10:00:00Z' },
    ...input,
  });
/** Does the same as the "Retry" button. */
const retry = (localId: string) => sendItem(items().find(({ id }) => id === localId)!);
const titles = async () => (await momentsApi.listMoments()).moments.map(({ title }) => title);
/** Simulates a reload, after which only the disk has the recordings. */
async function openAgain(userId = me) {
  // The modules stay loaded here, so a file that exists only in memory outlives this call. The
  // test of a disk that refuses the file relies on that when it changes the user twice.
  resetSession();
  await activateRecordingUploadRecoveries(userId);
}

beforeEach(async () => {
  // Drops the scripted answers and the list of requests. Moments stay, so tests can also call this
  // halfway and go on with the moment they have created.
  await service.reset();
  storeTokens(await service.signIn('new@example.com'));
  // The id comes from the token that was just stored, so the sign-in has to be finished first.
  me = accessTokenUserId()!;
  resetSession();
  await clearDevice();
  // Comes last, so that the search for unsent recordings starts with an empty device and the new
  // user.
  await activateRecordingUploadRecoveries(me);
});
// Some tests end while `storedFiles.put` is still replaced. Without this, the next test could not
// store its file.
afterEach(() => vi.restoreAllMocks());

test('uploads the recording of a closed page once, and deletes it from the device', async () => {
  const title = 'Left behind';
  const announced = vi.fn();
  onTestFinished(onNewMoment(announced));
  await register({ fallbackMoment: { title, occurredAt: '2026-03-05T10:00:00Z' } });
  // This request names a moment and an asset, so the failure comes after the moment was created
  // and the file uploaded. A second attempt that began from scratch would leave two moments or two
  // sources, which the counts below rule out.
  await service.script('POST /moments/*/sources', { status: 503 });
  await openAgain();
  const told = { status: 'failed', lastError: expect.any(String), uploading: false };
  await expect.poll(items).toMatchObject([told]);
  // Stands for the return of the network, which has to start the next attempt without a press of
  // "Retry".
  window.dispatchEvent(new Event('online'));
  await expect.poll(heldHere).toEqual([]);
  expect((await titles()).filter((each) => each === title)).toHaveLength(1);
  const moment = (await momentsApi.listMoments()).moments.find((each) => each.title === title)!;
  expect((await momentsApi.getMoment(moment.id)).sources).toHaveLength(1);
  expect(await heldHere()).toEqual([]);
  expect(items()).toEqual([]);
  expect(announced).toHaveBeenCalledOnce();
});

test('uploads a file again if the service has lost it, and once more if the user presses "Retry"', async () => {
  const { localId } = await register();
  await service.script('POST /moments/*/sources', { status: 503 });
  await openAgain();
  await expect.poll(items).toMatchObject([{ status: 'failed', uploading: false }]);
  // Answers as if the file had vanished from the service. The metadata names the same asset that
  // the caller wanted to add, so the failure concerns that file and not the moment.
  const loseAsset = (_momentId: number, { asset_id }: MomentSource) => {
    const metadata = { asset_state: 'unavailable', asset_id: String(asset_id) };
    return Promise.reject(new ReportedFailure('Lost', { metadata }, 409));
  };
  const add = vi.spyOn(momentsApi, 'addMomentSource');
  // The replacements are used up before the real method runs, so the sound can reach the moment at
  // the fourth call at the earliest. The first press of "Retry" has to give up before that, and
  // the second has to get through.
  for (let times = 0; times < 3; times += 1) add.mockImplementationOnce(loseAsset);
  await expect(retry(localId)).rejects.toThrow('Lost');
  expect(await deliver(localId)).toMatchObject({ outcome: 'ASKS_USER' });
  // The user may press "Retry" in the notice and in the queue.
  expect(await Promise.all([retry(localId), retry(localId)])).toEqual(['SAVED', undefined]);
  expect(await heldHere()).toEqual([]);
});

test('deletes an uploaded file from the service, too, when the user deletes the recording', async () => {
  const { localId } = await register();
  // Only the last step is refused, so the copy already has an asset that the deletion must also
  // remove from the service.
  await service.script('POST /moments/*/sources', { status: 400 });
  await openAgain();
  await expect.poll(items).toMatchObject([{ status: 'failed', uploading: false }]);
  // Read the id before the deletion, because the copy that holds it goes away.
  const { id } = (await recordings.get(localId))!.asset!;
  const find = () => momentAssetsApi.getMomentAssetDownload(id);
  await expect(find()).resolves.toBeDefined();
  await deleteRecording(localId);
  await expect(find()).rejects.toMatchObject({ response: { status: 404 } });
});

/** Takes away the locks of a closed page, as the browser does. */
async function losePageOf({ localId }: Copy) {
  // Stealing takes a lock from its holder without asking, and the empty callback gives it back at
  // once. Afterwards both locks are free, although the code that held them still runs in this
  // page.
  for (const lock of [captureLock(localId), syncLock(localId)])
    await navigator.locks.request(lock, { steal: true }, () => {});
}

/**
 * Each call makes a new key, so two calls describe two different moments, even with the same
 * title.
 */
const imported = (title: string) => ({
  title,
  type: 'file' as const,
  occurredAt: '2026-03-05T10:00:00Z',
  idempotencyKey: randomUuid(),
});

test('uploads an import from its own page, or from another one if its page is closed', async () => {
  const file = new File(['an old interview'], 'interview.mp3', { type: 'audio/mpeg' });
  const moment = imported('Interview');
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => (arrive = resolve));
  // This `send` only waits and creates nothing. A moment called "Interview" could therefore come
  // only from a recovery that didn't respect the page that is still sending.
  const sent = keepWhileSent(file, moment, () => arrival);
  await expect.poll(() => storedFiles.getAll()).toHaveLength(1);
  await openAgain();
  window.dispatchEvent(new Event('online'));
  arrive();
  await sent;
  await expect.poll(heldHere).toEqual([]);
  expect(await titles()).not.toContain('Interview');

  // The promise never settles, like the work of a page that is gone, so nothing may wait for it.
  void keepWhileSent(file, moment, () => new Promise(() => {}));
  await expect.poll(() => storedFiles.getAll()).toHaveLength(1);
  const [copy] = await recordings.getAll();
  // Until the locks are taken away, the recovery has to leave the import to its page, as the first
  // half of the test has shown.
  await losePageOf(copy!);
  await openAgain();
  await expect.poll(heldHere).toEqual([]);
  const { moments } = await momentsApi.listMoments();
  expect(moments.find(({ title }) => title === 'Interview')).toMatchObject({ type: 'file' });
});

test('keeps an import that fails for now, but reports one that is refused', async () => {
  const file = new File(['an old story'], 'story.mp3', { type: 'audio/mpeg' });
  // Does nothing until `send` runs and puts the real `reject` here.
  let fail: (failure: Error) => void = () => {};
  const send = () => new Promise((_, no) => (fail = no));
  const sent = keepWhileSent(file, imported('Story'), send);
  // Wait until the import is shown as uploading before calling `fail`. If `send` hadn't run yet,
  // the empty function would be called and `sent` would never settle.
  await expect.poll(items).toMatchObject([{ filename: 'story.mp3', uploading: true }]);
  fail(new TypeError('Failed to fetch'));
  // A failure of the network isn't reported to the caller: the promise resolves to undefined, and
  // the stored copy is delivered instead.
  expect(await sent).toBeUndefined();
  await expect.poll(heldHere).toEqual([]);
  expect(await titles()).toContain('Story');

  const refused = keepWhileSent(file, imported('Refused'), send);
  await expect.poll(items).toHaveLength(1);
  // Waiting can't help against this error, so the caller gets it and the copy is removed.
  fail(new PermanentUploadError('Too long'));
  await expect(refused).rejects.toThrow('Too long');
  expect([items(), await heldHere()]).toEqual([[], []]);
});

test('continues an import that was interrupted by a sign-out when its user is back', async () => {
  const file = new File(['an old speech'], 'speech.mp3', { type: 'audio/mpeg' });
  let fail: (failure: Error) => void = () => {};
  const sent = keepWhileSent(file, imported('Speech'), () => new Promise((_, no) => (fail = no)));
  await expect.poll(() => storedFiles.getAll()).toHaveLength(1);
  await openAgain();
  // The old upload fails only after the new session has begun. Its caller still gets the error,
  // but the copy has to remain for the recovery.
  fail(new Error('canceled'));
  await expect(sent).rejects.toThrow('canceled');
  await expect.poll(heldHere).toEqual([]);
  expect(await titles()).toContain('Speech');
});

test('creates no second moment if the page of an import is closed while the first is being created', async () => {
  const file = new File(['an old talk'], 'talk.mp3', { type: 'audio/mpeg' });
  const about = imported('Import');
  let momentId: number | undefined;
  // Uploads the file and creates the moment for real, but never returns. The device therefore
  // can't learn from this page that the moment exists.
  void keepWhileSent(file, about, async (checkpoint) => {
    const asset = await momentAssetsApi.uploadMomentAsset(file, 'audio', { checkpoint });
    const { id } = await momentsApi.createMoment({
      title: about.title,
      type: about.type,
      occurred_at: about.occurredAt,
      sources: [momentSourceFromAsset(asset)],
      idempotency_key: about.idempotencyKey,
    });
    momentId = id;
    return new Promise(() => {});
  });
  // The page may be closed only after the moment exists. Otherwise the recovery would create the
  // first moment and the test would prove nothing.
  await expect.poll(() => momentId).toBeDefined();
  const [copy] = await recordings.getAll();
  await losePageOf(copy!);
  await openAgain();
  await expect.poll(heldHere).toEqual([]);
  expect((await titles()).filter((title) => title === 'Import')).toHaveLength(1);
  // The id has to be that of the moment created above, which shows that the recovery has found it
  // by its key and not made another.
  expect(pendingSummaries()).toContain(momentId);
});

test.each(['conversation', 'file'] as const)(
  'asks the user for a new moment if the moment of a %s was deleted before this device knew its id',
  async (type) => {
    const title = randomUuid();
    const find = async () =>
      (await momentsApi.listMoments()).moments.find((each) => each.title === title);
    // The service creates the moment, but its answer gets lost. The 99 repetitions cover the
    // attempts that may follow before the test is ready.
    await service.script('POST /moments', { drop: 'answer' }, 99);
    const { localId } = await register({ fallbackMoment: { ...imported(title), type } });
    await openAgain();
    await expect.poll(find).toBeDefined();
    // The moment is deleted while the device still doesn't know its id, so only the next answer to
    // the creation can reveal the loss.
    await momentsApi.deleteMoment((await find())!.id);
    // Lets answers through again. Without this, the device would go on seeing lost answers and
    // never ask the user.
    await service.reset();
    window.dispatchEvent(new Event('online'));
    await expect.poll(items).toMatchObject([{ requiresNewMomentConfirmation: true }]);
    expect(await titles()).not.toContain(title);
    await retry(localId);
    expect(await titles()).toContain(title);
    await expect.poll(heldHere).toEqual([]);
  },
);

test('asks for another new moment if the first new one was deleted, too', async () => {
  const { localId } = await register();
  const leaveMoment = async () => {
    await leaveDeletedMoment(new RecordingWork(localId));
    return (await recordings.get(localId))!.target!.fallback!.idempotencyKey;
  };
  const first = await leaveMoment();
  const second = await leaveMoment();
  expect(second.startsWith(first)).toBe(true);
  // Every string starts with itself, so the check above would also accept an unchanged key. The
  // greater length proves that the key is new.
  expect(second.length).toBeGreaterThan(first.length);
});

test('keeps a recording that ends after a sign-out for its own user', async () => {
  // The session ends before the recording is stored, so the file belongs to a user who is no
  // longer active.
  resetSession();
  expect(await register({ waitsForTarget: true })).toMatchObject({ durable: true });
  expect(items()).toEqual([]);
  await activateRecordingUploadRecoveries(somebodyElse);
  expect(items()).toEqual([]);
  await openAgain();
  await expect.poll(heldHere).toEqual([]);
  // No target was ever set, so the sound goes to a new moment made from `fallbackMoment`, whose
  // default title is "Talk".
  expect(await titles()).toContain('Talk');
});

test('keeps a file that the disk refuses in memory until its user is back', async () => {
  // Refuses each write until `mockRestore`, so the only copy of the file is in memory.
  const put = vi.spyOn(storedFiles, 'put').mockRejectedValue(new Error('QuotaExceededError'));
  const fallbackMoment = { title: 'Unwritten', occurredAt: '2026-03-05T10:00:00Z' };
  expect(await register({ fallbackMoment })).toMatchObject({ durable: false });
  await openAgain(somebodyElse);
  expect(items()).toEqual([]);
  put.mockRestore();
  // There is room on the disk again, but the active user isn't the owner, so nothing may be
  // uploaded yet.
  expect(await titles()).not.toContain('Unwritten');
  await openAgain();
  await expect.poll(titles).toContain('Unwritten');
});

test('uploads a waiting recording when the network is back', async () => {
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const { localId } = await register();
  expect(await deliver(localId)).toMatchObject({ outcome: 'LATER' });
  expect(items()).toMatchObject([{ status: 'waiting', uploading: false }]);
  online.mockReturnValue(true);
  // Changing the mocked property fires no event, so the test has to send it.
  window.dispatchEvent(new Event('online'));
  await expect.poll(heldHere).toEqual([]);
  expect(items()).toEqual([]);
});

/** Deletes the copy, as another window does after uploading it. */
async function sendElsewhere(localId: string): Promise<void> {
  // Goes straight to the databases, so the copy that this page holds in memory isn't updated.
  // `replace` with only an id removes the stored record.
  await storedFiles.delete(fileIdOf(localId));
  await storedPieces.replace(localId);
}

test('warns before the window is closed during an upload if the session ends with the window', async () => {
  // `dispatchEvent` returns false if a listener has prevented the default action. For
  // `beforeunload`, that means that the browser would ask the user before closing.
  const isAsked = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  // Holds the upload of the sound, so that the questions below are asked while it is still under
  // way.
  await service.hold('POST /objects/');
  const { localId } = await register();
  const delivery = deliver(localId);
  await expect.poll(items).toMatchObject([{ uploading: true }]);
  expect(isAsked()).toBe(false);
  const tokens = await service.signIn('new@example.com');
  // With `false`, the sign-in ends with the window, so the upload couldn't simply go on after the
  // window is opened again.
  storeTokens(tokens, false);
  expect(isAsked()).toBe(true);
  await service.release();
  await delivery;
  expect(isAsked()).toBe(false);
  storeTokens(tokens, true);
});

test('neither uploads nor shows a recording that another window has uploaded', async () => {
  const [shown, pressed] = await Promise.all([register(), register()]);
  await sendElsewhere(shown.localId);
  // Browsers send `storage` events only to the other windows, so the test sends one itself to make
  // this page look at the device again.
  window.dispatchEvent(new StorageEvent('storage', { key: 'vorlane.recording-recovery.jobs.v2' }));
  await expect.poll(items).toHaveLength(1);
  const [item] = items();
  await sendElsewhere(pressed.localId);
  // Empties the list of requests, so that the last check sees only what the press on the outdated
  // notice has caused.
  await service.reset();
  expect(await sendItem(item!)).toBeUndefined();
  expect([items(), await service.requests()]).toEqual([[], []]);
});

test('does not upload a file from memory if another window has already uploaded its pieces', async () => {
  const file = new File(['every second counts'], 'talk.webm', { type: 'audio/webm' });
  const { id: momentId } = await momentsApi.createMoment({ title: 'Sent already' });
  vi.spyOn(storedFiles, 'put').mockRejectedValueOnce(new Error('QuotaExceededError'));
  const { localId } = await register({ file, momentId, localId: 'sent' });
  // Puts the same sound into the moment, as the other window would. `sendWhole` has to find it
  // there before it uploads the file from memory.
  await addRecordedAudio(momentId, await momentAssetsApi.uploadMomentAsset(file, 'audio'));
  expect(await retry(localId)).toBe('SAVED');
  expect((await momentsApi.getMoment(momentId)).sources).toHaveLength(1);
  expect([items(), await heldHere()]).toEqual([[], []]);
});

test('does not add a recording while the service cannot tell whether its moment has it', async () => {
  const file = new File(['every second counts'], 'talk.webm', { type: 'audio/webm' });
  const { id: momentId } = await momentsApi.createMoment({ title: 'Sent already' });
  await addRecordedAudio(momentId, await momentAssetsApi.uploadMomentAsset(file, 'audio'));
  const { localId } = await register({ file, momentId });
  // The check whether the moment has the sound fails once. The delivery must stop there, because
  // treating the failure as "not there" would add the sound twice.
  await service.script('GET /moments/*', { status: 503 });
  expect(await deliver(localId)).toMatchObject({ outcome: 'LATER' });
  expect(await retry(localId)).toBe('SAVED');
  expect((await momentsApi.getMoment(momentId)).sources).toHaveLength(1);
});

test('keeps a target that is set while the copy is being read', async () => {
  const { localId } = await register({ waitsForTarget: true });
  // Starts reading without waiting, so that the target is set in between. The older result of this
  // read must not overwrite it.
  const reading = recordings.get(localId);
  await setTarget(localId, { momentId: 7 });
  await reading;
  expect(findRecordingOfMoment(7)).toBe(localId);
  expect(await recordings.get(localId)).toMatchObject({ target: { momentId: 7 } });
});

test('uploads other recordings while the file of a long one is still being written', async () => {
  // The first write never ends, so `register` below never finishes and can't be awaited.
  const writing = vi.spyOn(storedFiles, 'put').mockReturnValueOnce(new Promise(() => {}));
  void register();
  // The endless write must go to the first recording. If the second one got to `put` earlier, it
  // would use up the replacement and hang instead.
  await vi.waitUntil(() => writing.mock.calls.length > 0);
  await register({ fallbackMoment: { title: 'Short', occurredAt: '2026-03-05T10:00:00Z' } });
  await activateRecordingUploadRecoveries(me);
  await expect.poll(titles).toContain('Short');
});

test('keeps other windows from uploading a file until its page has set the target', async () => {
  const { localId } = await register({ waitsForTarget: true });
  // The lock tells other windows that this page still decides where the sound belongs. Setting the
  // target releases it.
  expect(await isRecordingCaptureLockHeld(localId)).toBe(true);
  await setTarget(localId, { momentId: 7 });
  expect(await isRecordingCaptureLockHeld(localId)).toBe(false);
});

test('does not restore a deleted recording if its page is closed during the deletion', async () => {
  await service.script('POST /moments/*/sources', { status: 503 });
  const { localId } = await register();
  expect(await deliver(localId)).toMatchObject({ outcome: 'LATER' });
  // The deletion of the file fails halfway, as if the page had closed. The recording must still
  // disappear from the notices, and the next page has to finish the work.
  vi.spyOn(storedFiles, 'delete').mockRejectedValueOnce(new Error('The page is gone'));
  await deleteRecording(localId);
  expect(items()).toEqual([]);
  // Remembers how many requests there were, so that only those of the next page are examined.
  const asked = await service.requests();
  await openAgain();
  await expect.poll(heldHere).toEqual([]);
  // Only the request that aborts the upload may be repeated.
  const since = (await service.requests()).slice(asked.length);
  expect(since.filter(({ call }) => !call.endsWith(':abort'))).toEqual([]);
});

test('adds a recording to its moment once, although the full disk cannot store that it was uploaded', async () => {
  fillDisk();
  const moment = { occurredAt: '2026-03-05T10:00:00Z', idempotencyKey: randomUuid() };
  const fallbackMoment = { title: 'Unnoted', ...moment };
  // Both rounds use the same `localId` and the same key, because the full disk can't tell the
  // second page that the first one has finished. One source at the end shows that the second
  // delivery has recognized the sound.
  for (const _page of ['first', 'next']) {
    resetSession();
    beginPeriod(me);
    expect(await register({ fallbackMoment, localId: 'unnoted' })).toMatchObject({
      durable: false,
    });
    expect(await deliver('unnoted')).toMatchObject({ outcome: 'SAVED' });
  }
  const { moments } = await momentsApi.listMoments();
  const { id } = moments.find(({ title }) => title === 'Unnoted')!;
  expect((await momentsApi.getMoment(id)).sources).toHaveLength(1);
});

test('does not restore a copy that another window has uploaded and deleted', async () => {
  const { localId } = await register({ waitsForTarget: true });
  await sendElsewhere(localId);
  await deliver(localId);
  expect([items(), await heldHere()]).toEqual([[], []]);
});

test('does not add a recording to its moment if another window deletes it during the upload', async () => {
  const { id: momentId } = await momentsApi.createMoment({ title: 'Thrown away' });
  const { localId } = await register({ momentId });
  await service.hold('POST /objects/');
  const delivery = deliver(localId);
  const isBegun = async () =>
    (await service.requests()).some(({ call }) => call.endsWith('uploads:initiate'));
  // Delete the copy only after the upload has begun. An earlier deletion would test a recording
  // that is never sent.
  await expect.poll(isBegun).toBe(true);
  // The sound arrives at the service after this, but its copy is gone, so the moment must remain
  // without a source.
  await sendElsewhere(localId);
  await service.release();
  await delivery;
  expect((await momentsApi.getMoment(momentId)).sources).toEqual([]);
  expect(await heldHere()).toEqual([]);
});

test('continues the interrupted upload of a long file in parts', async () => {
  const sound = new Uint8Array(17 * 1024 * 1024);
  const { localId } = await register({ file: new File([sound], 'a.m4a', { type: 'audio/mp4' }) });
  // Describes an upload that has begun but whose file hasn't arrived completely, so the delivery
  // has to continue it and not start another.
  const uploadCheckpoint = { clientUploadKey: 'key', uploadId: 'begun', objectUploaded: false };
  await recordings.change(localId, () => ({ uploadCheckpoint }));
  expect(await deliver(localId)).toMatchObject({ outcome: 'SAVED' });
  const calls = (await service.requests()).map(({ call }) => call);
  // The 17 MiB have to be sent in three parts, with one ticket for each.
  expect(calls.filter((call) => call.endsWith('parts:ticket'))).toHaveLength(3);
});

test('refuses to delete a recording while its sound is being added to the moment', async () => {
  const { id: momentId } = await momentsApi.createMoment({ title: 'Too late' });
  await service.script('POST /moments/*/sources', { status: 503 }, 3);
  const { localId } = await register({ momentId });
  await deliver(localId);
  expect(items()).toMatchObject([{ status: 'failed', uploading: false }]);
  await service.reset();
  await service.hold('POST /moments/*/sources');
  // Ends the delay after the last failure, so that `deliver` starts at once.
  await recordings.change(localId, () => ({ nextRetryAt: Date.now() }));
  const arrival = deliver(localId);
  const isAsked = async () =>
    (await service.requests()).some(({ call }) => call.endsWith('/sources'));
  await expect.poll(isAsked).toBe(true);
  // The request is already with the service, which may add the sound at any time, so a deletion
  // can no longer promise that the sound is gone.
  await expect(deleteRecording(localId)).rejects.toThrow('couldn’t be deleted');
  await service.release();
  expect(await arrival).toMatchObject({ outcome: 'SAVED' });
  // The copy has been removed after the delivery, so the reason for the refusal is now a different
  // one.
  await expect(deleteRecording(localId)).rejects.toThrow('no longer on this device');
});

const refuseOnce = () => service.script('POST /moment-assets/uploads:initiate', { status: 400 });

test('leaves a refused recording to the user, who may delete it', async () => {
  await refuseOnce();
  const { localId } = await register();
  expect(await untilDelivered(localId)).toMatchObject({ outcome: 'ASKS_USER' });
  expect(items()).toMatchObject([{ id: localId, status: 'failed' }]);
  // Keeps the notice as another window might still show it after the deletion.
  const [shownElsewhere] = items();
  // Acts as a window that is busy with the recording. The deletion has to wait for the lock, which
  // is released after 50 ms, and not fail.
  const letGo = await holdLock(syncLock(localId));
  const deletion = deleteRecording(localId);
  setTimeout(letGo, 50);
  await deletion;
  expect([items(), await heldHere()]).toEqual([[], []]);
  expect(await sendItem(shownElsewhere!)).toBeUndefined();
});

test('stores changes to a copy without writing its sound again', async () => {
  const { localId } = await register();
  // Spies on each object store of the page, but only after `register` has written the file, so
  // that first write doesn't count.
  const put = vi.spyOn(IDBObjectStore.prototype, 'put');
  await refuseOnce();
  await deliver(localId);
  const written = put.mock.calls.map(([item]) => (item as { blob?: Blob }).blob);
  // The set is exactly `undefined`, which proves two things: something was written, and none of it
  // contained sound. Without any writes the set would be empty, and the test would fail.
  expect(new Set(written)).toEqual(new Set([undefined]));
  await openAgain();
  const refused = { status: 'failed', lastError: expect.any(String) };
  expect(items()).toMatchObject([{ id: localId, ...refused }]);
  expect((await readFileOf(localId))?.size).toBe(19);
});

// On a full disk, the file may be stored while its record isn't. Either the record is absent, or
// it is older than the file and doesn't refer to it.
test.each([
  ['is missing', (localId: string) => storedPieces.replace(localId)],
  [
    'does not mention the file',
    (localId: string) =>
      recordings.change(localId, () => ({
        localBackupRecoveryId: undefined,
        localBackupDurable: false,
        localBackupSizeBytes: undefined,
      })),
  ],
])(
  'adds a stored file to its moment if its record %s, because the disk was full',
  async (_, spoilRecord) => {
    const { id: momentId } = await momentsApi.createMoment({ title: 'Hardly any room' });
    const { localId } = await register({ momentId });
    await spoilRecord(localId);
    await openAgain();
    await expect.poll(heldHere).toEqual([]);
    expect((await momentsApi.getMoment(momentId)).sources).toHaveLength(1);
  },
);

test('marks live audio as recovered after the file made of it has been uploaded', async () => {
  const key = `${keptRecordingPrefix(me)}lost`;
  // The id `lost` links the pieces: it ends the storage key, and it follows the colon in the
  // idempotency key of the moment. From there, the delivery learns which live audio to mark.
  localStorage.setItem(key, JSON.stringify({ id: 'lost', token: 'mine', recoveryOnly: true }));
  const { localId } = await register({
    fallbackMoment: {
      title: 'Rebuilt',
      occurredAt: '2026-03-05T10:00:00Z',
      idempotencyKey: 'orphaned-pcm:lost',
    },
  });
  // The first attempt leaves the decision to the user, so only the press of "Retry" below uploads
  // the sound.
  expect(await deliver(localId)).toMatchObject({ outcome: 'ASKS_USER' });
  expect(await retry(localId)).toBe('SAVED');
  expect(await heldHere()).toEqual([]);
  expect(JSON.parse(localStorage.getItem(key)!)).toMatchObject({ pcmRecoveryDelivered: true });
  localStorage.removeItem(key);
});

test('compresses uncompressed sound that is too large for a single upload', async () => {
  const file = await longRawSound();
  const { localId } = await register({ file });
  // Empties the list of requests, so that the upload found below belongs to this "Retry".
  await service.reset();
  expect(await retry(localId)).toBe('SAVED');
  const calls = await service.requests();
  const initiated = calls.find(({ call }) => call.endsWith('uploads:initiate'));
  // The name and the type have both changed from WAV to MP3, so the service is told about the
  // compressed file.
  expect(initiated!.body).toMatchObject({ filename: 'raw.mp3', mime_type: 'audio/mpeg' });
});

test('keeps only the longest file of a recording, and refuses a second owner', async () => {
  const keep = (text: string) => register({ localId: 'local', file: new File([text], 'a.webm') });
  await keep('ab');
  // Both files are stored at the same time. Whichever finishes last, the 4 bytes of "abcd" have to
  // win over the 1 byte of "a" and the 2 bytes stored before.
  await Promise.all([keep('abcd'), keep('a')]);
  expect(items()).toMatchObject([{ id: 'local', sizeBytes: 4 }]);
  expect(await (await readFileOf('local'))!.text()).toBe('abcd');
  const another = register({ localId: 'local', ownerId: somebodyElse });
  await expect(another).rejects.toThrow('identity conflict');
});

test('keeps a file that is only in memory if another window deletes its record', async () => {
  // Being offline keeps the file from being delivered before the test has looked at it.
  const offline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const put = vi.spyOn(storedFiles, 'put').mockRejectedValue(new Error('QuotaExceededError'));
  const { localId } = await register();
  // The other window finds no sound, and deletes the record as empty.
  await storedPieces.replace(localId);
  put.mockRestore();
  // Writes the file from memory again, now that the disk accepts it. The missing record must not
  // be taken as a deletion, because the sound was never on the disk.
  await storeFilesAgain();
  expect((await readFileOf(localId))?.size).toBe(19);
  offline.mockRestore();
  await openAgain();
  await expect.poll(heldHere).toEqual([]);
  expect(await titles()).toContain('Talk');
});

test('does not restore a recording that is deleted while its file is being written', async () => {
  // Keeps the real method, because the replacement below still has to write the file.
  const { put } = storedFiles;
  const writing = vi.spyOn(storedFiles, 'put').mockRejectedValue(new Error('QuotaExceededError'));
  const { localId } = await register();
  // Deletes the recording after the file is written, but before `storeFilesAgain` learns of it.
  // The file that has just been written must go, too.
  writing.mockImplementation(async (file) => {
    await put(file);
    await recordings.delete(localId);
  });
  await storeFilesAgain();
  expect([items(), await heldHere()]).toEqual([[], []]);
});

test('deletes a file that is written while another window deletes its recording', async () => {
  const { localId } = await register({ localId: 'thrown' });
  // Removes the file and its mention but leaves the record, so that the second `register` has to
  // write the file again.
  await storedFiles.delete(fileIdOf(localId));
  await recordings.change(localId, () => ({
    localBackupRecoveryId: undefined,
    localBackupDurable: false,
  }));
  const { put } = storedFiles;
  vi.spyOn(storedFiles, 'put').mockImplementationOnce(async (file) => {
    await put(file);
    await storedPieces.replace(localId);
  });
  await register({ localId });
  expect(await heldHere()).toEqual([]);
});

test('leaves nothing behind if a recording is deleted during the search for unsent recordings', async () => {
  const { localId } = await register();
  const { getAll } = storedFiles;
  // Returns the list from before the deletion, so the search works with a file that no longer
  // exists and must not bring its recording back.
  vi.spyOn(storedFiles, 'getAll').mockImplementationOnce(async () => {
    const files = await getAll();
    await sendElsewhere(localId);
    return files;
  });
  await openAgain();
  expect([items(), await heldHere()]).toEqual([[], []]);
});
