import { randomUuid } from '#base/random.ts';
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { momentAssetsApi } from '#models/assets/api.ts';
import { momentsApi } from '#models/moments/api.ts';
import { momentSourceFromAsset } from '#models/moments/moment.ts';
import { pendingSummaries } from '#models/moments/pendingSummaries.ts';
import { keptRecordingPrefix } from '#features/continuity/device/storedRecording.ts';
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { addRecordedAudio } from './recordedMoment.ts';
import {
  activateRecordingUploadRecoveries,
  loadRecordingUploadRecoveries,
} from '../left/unsentRecordings.ts';
import { longRawSound } from './testRawSound.ts';
import { deliver, untilDelivered } from './deliver.ts';
import { deleteRecordingUploadRecovery } from './forgetRecording.ts';
import { sendItem } from './sendNow.ts';
import { copyLock, syncLock } from '../record/locks.ts';
import { recordingIdOf } from '../record/copiesAtHand.ts';
import { keepWhileSent } from './keepWhileSent.ts';
import { useRecordingUploadRecoveryNotices } from '../record/notices.ts';
import type { StoredRecordingRecovery } from '../record/copy.ts';
import { storedCopies } from '../record/copyDatabase.ts';
import {
  type RecordingUploadRecoveryInput,
  registerRecordingUploadRecovery,
} from '../record/registerCopy.ts';
import { loadRecordingUploadRecoverySource } from '../record/copySource.ts';

let me: number;
const somebodyElse = 999_999;
const items = () => useRecordingUploadRecoveryNotices.getState().items;
const register = (input: Partial<RecordingUploadRecoveryInput> = {}) =>
  registerRecordingUploadRecovery({
    ownerId: me,
    file: new File(['every second counts'], 'talk.webm', { type: 'audio/webm' }),
    durationSec: 2,
    fallbackMoment: { title: 'Talk', occurredAt: '2026-03-05T10:00:00Z' },
    ...input,
  });
const idOf = (recoveryId: string) => recordingIdOf({ recoveryId });
/** The user presses "Retry". */
const retry = (recoveryId: string) =>
  sendItem(items().find((item) => item.recoveryId === recoveryId)!);
const titles = async () => (await momentsApi.listMoments()).moments.map(({ title }) => title);
/** As after a reload: only the disk remembers. */
async function openAgain(userId = me) {
  resetSession();
  await activateRecordingUploadRecoveries(userId);
}

beforeEach(async () => {
  await service.reset();
  storeTokens(await service.signIn('new@example.com'));
  me = accessTokenUserId()!;
  resetSession();
  for (const { recoveryId } of (await storedCopies.getAll()) as { recoveryId: string }[])
    await storedCopies.delete(recoveryId);
  await activateRecordingUploadRecoveries(me);
});
afterEach(() => vi.restoreAllMocks());

test('a recording that a closed page left behind becomes a moment, once, and leaves the device', async () => {
  const title = 'Left behind';
  await register({ fallbackMoment: { title, occurredAt: '2026-03-05T10:00:00Z' } });
  await service.script('POST /moments/*/sources', { status: 503 });
  await openAgain();
  const told = { state: 'ACTION_REQUIRED', lastError: expect.any(String), uploading: false };
  await expect.poll(items).toMatchObject([told]);
  window.dispatchEvent(new Event('online'));
  await expect.poll(() => storedCopies.getAll()).toEqual([]);
  expect((await titles()).filter((each) => each === title)).toHaveLength(1);
  const moment = (await momentsApi.listMoments()).moments.find((each) => each.title === title)!;
  expect((await momentsApi.getMoment(moment.id)).sources).toHaveLength(1);
  expect(await storedCopies.getAll()).toEqual([]);
  expect(items()).toEqual([]);
});

/** The browser lets go of all that a lost page held. */
async function losePageOf({ recoveryId }: StoredRecordingRecovery) {
  for (const lock of [syncLock(idOf(recoveryId)), copyLock(recoveryId)])
    await navigator.locks.request(lock, { steal: true }, () => {});
}

const imported = (title: string) => ({
  title,
  type: 'file' as const,
  occurredAt: '2026-03-05T10:00:00Z',
  idempotencyKey: randomUuid(),
});

test('an imported file is sent by its page alone, or by the next one when that is lost', async () => {
  const file = new File(['an old interview'], 'interview.mp3', { type: 'audio/mpeg' });
  const moment = imported('Interview');
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => (arrive = resolve));
  const sent = keepWhileSent(file, moment, () => arrival);
  await expect.poll(() => storedCopies.getAll()).toHaveLength(1);
  await openAgain();
  window.dispatchEvent(new Event('online'));
  arrive();
  await sent;
  await expect.poll(() => storedCopies.getAll()).toEqual([]);
  expect(await titles()).not.toContain('Interview');

  void keepWhileSent(file, moment, () => new Promise(() => {}));
  await expect.poll(() => storedCopies.getAll()).toHaveLength(1);
  const [copy] = (await storedCopies.getAll()) as StoredRecordingRecovery[];
  await losePageOf(copy!);
  await openAgain();
  await expect.poll(() => storedCopies.getAll()).toEqual([]);
  const { moments } = await momentsApi.listMoments();
  expect(moments.find(({ title }) => title === 'Interview')).toMatchObject({ type: 'file' });
});

test('an import whose page was lost while the service made its moment has no other one', async () => {
  const file = new File(['an old talk'], 'talk.mp3', { type: 'audio/mpeg' });
  const about = imported('Import');
  let momentId: number | undefined;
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
  await expect.poll(() => momentId).toBeDefined();
  const [copy] = (await storedCopies.getAll()) as StoredRecordingRecovery[];
  await losePageOf(copy!);
  await openAgain();
  await expect.poll(() => storedCopies.getAll()).toEqual([]);
  expect((await titles()).filter((title) => title === 'Import')).toHaveLength(1);
  expect(pendingSummaries()).toContain(momentId);
});

test('a recording that ends after its user has signed out waits for that user alone', async () => {
  resetSession();
  const { recoveryId, durable } = await register({ state: 'STANDBY' });
  expect(durable).toBe(true);
  expect(items()).toEqual([]);
  await activateRecordingUploadRecoveries(somebodyElse);
  expect(items()).toEqual([]);
  expect(await loadRecordingUploadRecoverySource(recoveryId)).toBeUndefined();
  await openAgain();
  await expect.poll(() => storedCopies.getAll()).toEqual([]);
  expect(await titles()).toContain('Talk');
});

test('what the disk refuses stays in memory until its user is back', async () => {
  const put = vi.spyOn(storedCopies, 'put').mockRejectedValue(new Error('QuotaExceededError'));
  const fallbackMoment = { title: 'Unwritten', occurredAt: '2026-03-05T10:00:00Z' };
  expect(await register({ fallbackMoment })).toMatchObject({ durable: false });
  await openAgain(somebodyElse);
  expect(items()).toEqual([]);
  put.mockRestore();
  expect(await titles()).not.toContain('Unwritten');
  await openAgain();
  await expect.poll(titles).toContain('Unwritten');
});

test('a copy that waits for the network is sent when it is back', async () => {
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const { recoveryId } = await register();
  expect(await deliver(idOf(recoveryId))).toMatchObject({ outcome: 'LATER' });
  expect(items()).toMatchObject([{ state: 'WAITING_FOR_NETWORK', uploading: false }]);
  online.mockReturnValue(true);
  window.dispatchEvent(new Event('online'));
  await expect.poll(() => storedCopies.getAll()).toEqual([]);
  expect(items()).toEqual([]);
});

test('what another window has sent is sent no second time, and not shown any more', async () => {
  const [shown, pressed] = await Promise.all([
    register({ state: 'ACTION_REQUIRED' }),
    register({ state: 'ACTION_REQUIRED' }),
  ]);
  await storedCopies.delete(shown.recoveryId);
  window.dispatchEvent(new StorageEvent('storage', { key: 'vorlane.recording-recovery.jobs.v2' }));
  await expect.poll(items).toHaveLength(1);
  await storedCopies.delete(pressed.recoveryId);
  await service.reset();
  expect(await retry(pressed.recoveryId)).toBe('SAVED');
  expect([items(), await service.requests()]).toEqual([[], []]);
});

test('a copy that the disk refused is not sent after another window has sent its pieces', async () => {
  const file = new File(['every second counts'], 'talk.webm', { type: 'audio/webm' });
  const { id: momentId } = await momentsApi.createMoment({ title: 'Sent already' });
  vi.spyOn(storedCopies, 'put').mockRejectedValueOnce(new Error('QuotaExceededError'));
  const about = { file, momentId, segmentedLocalId: 'sent', state: 'ACTION_REQUIRED' } as const;
  const { recoveryId } = await register(about);
  await addRecordedAudio(momentId, await momentAssetsApi.uploadMomentAsset(file, 'audio'));
  expect(await retry(recoveryId)).toBe('SAVED');
  expect((await momentsApi.getMoment(momentId)).sources).toHaveLength(1);
  expect([items(), await storedCopies.getAll()]).toEqual([[], []]);
});

test('a recording that is sent from a full disk stands in its moment once, though no page could note that', async () => {
  vi.spyOn(storedCopies, 'put').mockRejectedValue(new Error('QuotaExceededError'));
  const moment = { occurredAt: '2026-03-05T10:00:00Z', idempotencyKey: randomUuid() };
  const fallbackMoment = { title: 'Unnoted', ...moment };
  for (const _page of ['first', 'next']) {
    resetSession();
    await loadRecordingUploadRecoveries(me);
    await register({ fallbackMoment, segmentedLocalId: 'unnoted' });
    expect(await deliver('unnoted')).toMatchObject({ outcome: 'SAVED' });
  }
  const { moments } = await momentsApi.listMoments();
  const { id } = moments.find(({ title }) => title === 'Unnoted')!;
  expect((await momentsApi.getMoment(id)).sources).toHaveLength(1);
});

test('what another window has sent is not written again by whoever still has it in mind', async () => {
  const { recoveryId } = await register({ state: 'STANDBY' });
  await storedCopies.delete(recoveryId);
  await deliver(idOf(recoveryId));
  expect([items(), await storedCopies.getAll()]).toEqual([[], []]);
});

const refuseOnce = () => service.script('POST /moment-assets/uploads:initiate', { status: 400 });

test('a copy that the service refuses is left to the user, who may drop it', async () => {
  await refuseOnce();
  const { recoveryId } = await register();
  expect(await untilDelivered(idOf(recoveryId))).toMatchObject({ outcome: 'ASKS_USER' });
  expect(items()).toMatchObject([{ recoveryId, state: 'ACTION_REQUIRED' }]);
  await deleteRecordingUploadRecovery(recoveryId);
  expect([items(), await storedCopies.getAll()]).toEqual([[], []]);
});

test('what changes of a copy lasts, and none of its sound is written again for it', async () => {
  const { recoveryId } = await register();
  const put = vi.spyOn(IDBObjectStore.prototype, 'put');
  await refuseOnce();
  await deliver(idOf(recoveryId));
  const written = put.mock.calls.map(([item]) => (item as StoredRecordingRecovery).blob);
  expect(new Set(written)).toEqual(new Set([undefined]));
  await openAgain();
  const refused = { state: 'ACTION_REQUIRED', lastError: expect.any(String) };
  expect(items()).toMatchObject([{ recoveryId, ...refused }]);
  expect((await loadRecordingUploadRecoverySource(recoveryId))?.file.size).toBe(19);
});

test('a part of a recording that earlier versions have kept becomes a moment only when the user agrees', async () => {
  const { recoveryId } = await register();
  const stored = (await storedCopies.get(recoveryId)) as StoredRecordingRecovery;
  await storedCopies.put(() => ({ ...stored, partial: true }));
  await openAgain();
  await service.reset();
  expect(await deliver(idOf(recoveryId))).toMatchObject({ outcome: 'ASKS_USER' });
  expect(await service.requests()).toEqual([]);
  expect(await retry(recoveryId)).toBe('SAVED');
});

test('rebuilt live audio that has reached its moment leaves the device for good', async () => {
  const key = `${keptRecordingPrefix(me)}lost`;
  localStorage.setItem(key, JSON.stringify({ id: 'lost', token: 'mine', recoveryOnly: true }));
  const { recoveryId } = await register({
    fallbackMoment: {
      title: 'Rebuilt',
      occurredAt: '2026-03-05T10:00:00Z',
      idempotencyKey: 'orphaned-pcm:lost',
    },
    state: 'ACTION_REQUIRED',
  });
  expect(await deliver(idOf(recoveryId))).toMatchObject({ outcome: 'ASKS_USER' });
  expect(await retry(recoveryId)).toBe('SAVED');
  expect(await storedCopies.getAll()).toEqual([]);
  expect(JSON.parse(localStorage.getItem(key)!)).toMatchObject({ pcmRecoveryDelivered: true });
  localStorage.removeItem(key);
});

test('raw sound that is too long for one upload is sent in a shorter form', async () => {
  const file = await longRawSound();
  const { recoveryId } = await register({ file, state: 'ACTION_REQUIRED' });
  await service.reset();
  expect(await retry(recoveryId)).toBe('SAVED');
  const calls = await service.requests();
  const initiated = calls.find(({ call }) => call.endsWith('uploads:initiate'));
  expect(initiated!.body).toMatchObject({ filename: 'raw.mp3', mime_type: 'audio/mpeg' });
});

test('a recording that has grown is kept beside its shorter copy, and only the longer one is offered', async () => {
  const input = { segmentedLocalId: 'local', state: 'ACTION_REQUIRED' } as const;
  const short = await register({ ...input, file: new File(['ab'], 'a.webm') });
  const [long, same] = await Promise.all([
    register({ ...input, file: new File(['abcd'], 'a.webm') }),
    register({ ...input, file: new File(['a'], 'a.webm') }),
  ]);
  expect(same.recoveryId).toBe(short.recoveryId);
  expect(items().map(({ recoveryId }) => recoveryId)).toEqual([long.recoveryId]);
  await expect(register({ ...input, ownerId: somebodyElse })).rejects.toThrow('identity conflict');
});
