/*
 * Tests how a stopped recording reaches its moment when the disk, the database, the service or the
 * network fails, or when the user interferes. The tests drive the real recorder through its store,
 * break one thing with a spy or a scripted response, and then poll the store, the service and the
 * copies on the device. Spies are set after `record()`, so a recording always starts under normal
 * conditions, except where the upload itself is replaced beforehand.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { momentsApi } from '#models/moments/api.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { SegmentedRecordingFinish } from '#features/upload/capture/captureFinish.ts';
import { activateRecordingUploadRecoveries } from '#features/upload/recovery/unsentRecordings.ts';
import { recordings } from '#features/upload/copies/copyStore.ts';
import { t } from '#i18n/texts.ts';
import { recorderActions } from '../recorderActions.ts';

registerRecorderActions(async () => recorderActions);

/**
 * Called anew at each use, because a state object that was read earlier would not show later
 * changes.
 */
const recorder = useRecorderStore.getState;

async function record(): Promise<void> {
  await recorder().startRecording({ startNew: true });
  // Waits for the moment, so that tests may read `activeMomentId` right after this function.
  await expect.poll(() => recorder().activeMomentId).toBeDefined();
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(2);
}

beforeEach(async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
});

test('saves a recording even if the disk is full at its end', async () => {
  await record();
  // Kept before the spy replaces it, so that the other stores can still be written.
  const { put } = IDBObjectStore.prototype;
  const disk = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (
    this: IDBObjectStore,
    ...item
  ) {
    if (this.name === 'manifests') throw new DOMException('The disk is full', 'QuotaExceededError');
    return put.apply(this, item);
  });
  onTestFinished(() => disk.mockRestore());
  recorder().stopRecording();
  // If saving fails, the polled value is the error text instead of an id, so a failed run shows
  // its cause.
  await expect
    .poll(() => recorder().lastSavedMomentId ?? recorder().finishError)
    .toBeTypeOf('number');
});

test('shows no error if the user deletes the recording during the upload', async () => {
  await record();
  const momentId = recorder().activeMomentId!;
  // Slows the upload down, so that the deletion below happens while it is still under way.
  await service.script('* /recording-uploads*', { delayMs: 500 }, 99);
  recorder().stopRecording();
  await expect.poll(() => recorder().finishStage).toBe('uploading');
  await useMomentStore.getState().deleteMoment(momentId);
  // `saveByUpload` clears the stage only after it has handled a failure, so an error would already
  // be visible when this poll ends.
  await expect.poll(() => recorder().finishStage).toBeUndefined();
  expect(recorder().finishError).toBeUndefined();
  expect(await recordings.getAll()).toEqual([]);
});

test('uploads sound that the disk has refused from memory, and only once', async () => {
  await record();
  const momentId = recorder().activeMomentId!;
  // Unlike in the first test, every store refuses to write, so the sound can only come from
  // memory.
  const disk = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The disk is full', 'QuotaExceededError');
  });
  onTestFinished(() => disk.mockRestore());
  await expect.poll(() => recorder().error).toBe(t('errors.recordingRecoveryStorageFailed'));
  recorder().stopRecording();
  const audio = async () =>
    (await momentsApi.getMoment(momentId)).sources.filter(({ type }) => type === 'audio');
  await expect.poll(audio).toHaveLength(1);
  await expect.poll(() => recorder().localCommitPending).toBe(false);

  disk.mockRestore();
  // Looks for unsent recordings once more with a working disk: this must neither leave a copy
  // behind nor add the sound a second time.
  await activateRecordingUploadRecoveries(useAuthStore.getState().user!.id);
  await expect.poll(() => recordings.getAll()).toEqual([]);
  expect(await audio()).toHaveLength(1);
});

test('saves a recording from memory if the database no longer answers', async () => {
  await record();
  const momentId = recorder().activeMomentId!;
  const opened = await new Promise<IDBDatabase>((resolve) => {
    const opening = indexedDB.open('vorlane-recording-segments');
    opening.onsuccess = () => resolve(opening.result);
  });
  // A `readwrite` transaction on all stores makes every later transaction on them wait until it
  // ends.
  const stores = opened.transaction([...opened.objectStoreNames], 'readwrite');
  let isHeld = true;
  // A transaction commits by itself when it has no more requests, so each answer starts the next
  // request until `isHeld` is false.
  const hold = () => {
    if (isHeld) stores.objectStore('manifests').count().onsuccess = hold;
  };
  hold();
  onTestFinished(() => opened.close());
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId ?? recorder().finishError).toBe(momentId);

  isHeld = false;
  void activateRecordingUploadRecoveries(useAuthStore.getState().user!.id);
  const left = async () =>
    (await recordings.getAll()).filter(({ target }) => target?.momentId === momentId);
  await expect.poll(left).toEqual([]);
  const { sources } = await momentsApi.getMoment(momentId);
  expect(sources.filter(({ type }) => type === 'audio')).toHaveLength(1);
});

test('shows the upload until the slowest recording has arrived', async () => {
  const { complete } = SegmentedRecordingFinish.prototype;
  let goOn!: () => void;
  const held = new Promise<void>((resolve) => (goOn = resolve));
  // Only the first recording is held up; the second one runs the original `complete`.
  vi.spyOn(SegmentedRecordingFinish.prototype, 'complete').mockImplementationOnce(async function (
    this: SegmentedRecordingFinish,
    signal,
  ) {
    await held;
    return complete.call(this, signal);
  });
  await record();
  recorder().stopRecording();
  await expect.poll(() => recorder().finishStage).toBe('uploading');
  await record();
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeTypeOf('number');
  // Two uploads were under way and one has ended, which leaves `underWay` at 1. The stage is
  // cleared only at 0, after `goOn()`.
  expect(recorder().finishStage).toBe('uploading');
  goOn();
  await expect.poll(() => recorder().finishStage).toBeUndefined();
});

test('uploads the whole file if the service refuses the pieces', async () => {
  const refusal = { code: 'RECORDING_UPLOAD_CONFLICT', retry: { retryable: false } };
  await service.script('POST /recording-uploads', { status: 409, body: refusal }, 99);
  await record();
  recorder().stopRecording();
  await expect
    .poll(() => recorder().lastSavedMomentId ?? recorder().finishError)
    .toBeTypeOf('number');
});

test('uploads a recording that ended without a network as soon as the network is back', async () => {
  await record();
  const momentId = recorder().activeMomentId!;
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  await service.script('* /recording-uploads*', { drop: 'request' }, 99);
  recorder().stopRecording();
  await expect.poll(() => recorder().finishStage).toBe('uploading');
  // After three minutes, the recorder no longer waits for the upload, but already shows the moment.
  const { now } = Date;
  // Calls the saved `now`, because `Date.now()` would call this mock again without end.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 180_000);
  await expect.poll(() => recorder().lastSound).toBe('waits here');
  // `save` marks the moment as saved before it shows that the sound waits, so the id is already
  // there.
  expect(recorder().lastSavedMomentId).toBe(momentId);
  clock.mockRestore();
  await service.reset();
  online.mockRestore();
  window.dispatchEvent(new Event('online'));
  const audio = async () =>
    (await momentsApi.getMoment(momentId)).sources.filter(({ type }) => type === 'audio');
  await expect.poll(audio).toHaveLength(1);
  // The listener from `showArrival` outlives the wait of the recorder, and replaces the waiting
  // note when the sound is delivered.
  await expect.poll(() => recorder().lastSound).toEqual({ momentId });
});
