/*
 * Follows copies of recordings from their registration to their delivery or deletion, against the
 * test service and the real database of the browser. `register` makes a copy with usable defaults,
 * `openAgain` stands for a reload, and the notices show what the user would see. The tests depend
 * on the order in `beforeEach`: sign in, forget the session, empty the store, and only then
 * activate.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { momentsApi } from '#records/moments/api.ts';
import { keptRecordingPrefix } from '#features/realtime/managed/storedRecording.ts';
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { activateRecordingUploadRecoveries } from './activate.ts';
import { deleteRecordingUploadRecovery } from './complete.ts';
import { confirmNewMomentRecordingRecovery, endDirectRecordingUpload } from './marks.ts';
import { useRecordingUploadRecoveryNotices } from './notices.ts';
import { storedRecoveries } from './recoveryDatabase.ts';
import { type RecordingUploadRecoveryInput, registerRecordingUploadRecovery } from './register.ts';
import { deferDirectRecordingUploadForNetwork, retryRecordingUploadRecovery } from './send.ts';
import { loadRecordingUploadRecoverySource } from './source.ts';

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
const titles = async () => (await momentsApi.listMoments()).moments.map(({ title }) => title);
/** As after a reload: only the disk remembers. */
async function openAgain(userId = me) {
  // Activation also decides about copies left in `STANDBY`, so calling this is what hands them to
  // the user.
  resetSession();
  await activateRecordingUploadRecoveries(userId);
}

beforeEach(async () => {
  await service.reset();
  storeTokens(await service.signIn('new@example.com'));
  me = accessTokenUserId()!;
  resetSession();
  // Copies of an earlier test would otherwise be taken up by the activation below, and sent.
  for (const { recoveryId } of (await storedRecoveries.getAll()) as { recoveryId: string }[])
    await storedRecoveries.delete(recoveryId);
  await activateRecordingUploadRecoveries(me);
});
afterEach(() => vi.restoreAllMocks());

test('a recording that a closed page left behind becomes a moment, once, and leaves the device', async () => {
  const title = 'Left behind';
  // Without a `manualUploadState` or a moment, the copy counts as undecided, so the next
  // activation sends it unasked.
  await register({ fallbackMoment: { title, occurredAt: '2026-03-05T10:00:00Z' } });
  // The moment can still be created, and only adding the audio to it fails. The retry then has to
  // find that moment again and not make a second.
  await service.script('POST /moments/*/sources', { status: 503 });
  await openAgain();
  await expect.poll(items).toMatchObject([{ automatic: false, uploading: false }]);
  // The automatic attempt has used up the scripted failure, so this one succeeds.
  expect(await retryRecordingUploadRecovery(items()[0]!.recoveryId)).toBe(true);
  expect((await titles()).filter((each) => each === title)).toHaveLength(1);
  const moment = (await momentsApi.listMoments()).moments.find((each) => each.title === title)!;
  expect((await momentsApi.getMoment(moment.id)).sources).toHaveLength(1);
  expect(await storedRecoveries.getAll()).toEqual([]);
  expect(items()).toEqual([]);
});

test('a recording that ends after its user has signed out waits for that user alone', async () => {
  // No user is active from here on, so the copy is stored under its owner without being shown.
  resetSession();
  const { recoveryId, durable } = await register({ manualUploadState: 'STANDBY' });
  expect(durable).toBe(true);
  expect(items()).toEqual([]);
  // The other user's activation indexes the copy but does not put it into `recoveries`, so neither
  // a notice nor its sound is available.
  await activateRecordingUploadRecoveries(somebodyElse);
  expect(items()).toEqual([]);
  expect(await loadRecordingUploadRecoverySource(recoveryId)).toBeUndefined();
  // `STANDBY` turns into `ACTION_REQUIRED` here, as the page that should have sent the copy is
  // gone.
  await openAgain();
  expect(items()).toMatchObject([{ recoveryId, automatic: false }]);
  expect(await (await loadRecordingUploadRecoverySource(recoveryId))!.file.text()).toBe(
    'every second counts',
  );
});

test('what the disk refuses stays in memory until its user is back', async () => {
  // Each write fails, so the copy exists in memory alone and `durable` is false.
  const put = vi.spyOn(storedRecoveries, 'put').mockRejectedValue(new Error('QuotaExceededError'));
  const { recoveryId, durable } = await register({ manualUploadState: 'ACTION_REQUIRED' });
  expect(durable).toBe(false);
  await openAgain(somebodyElse);
  expect(items()).toEqual([]);
  put.mockRestore();
  await openAgain();
  // The disk works again, but activation reads only stored copies and does not write this one, so
  // it is still not durable. It can be sent all the same.
  expect(items()).toMatchObject([{ recoveryId, durable: false }]);
  expect(await retryRecordingUploadRecovery(recoveryId)).toBe(true);
});

test('a copy that waits for the network is sent when it is back', async () => {
  // Must come before the copy is deferred, so that the device already counts as offline.
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const { recoveryId } = await register({ manualUploadState: 'STANDBY' });
  await deferDirectRecordingUploadForNetwork(recoveryId);
  expect(items()).toMatchObject([{ automatic: true, uploading: false }]);
  // Offline, even a retry by the user is refused.
  expect(await retryRecordingUploadRecovery(recoveryId)).toBe(false);
  online.mockReturnValue(true);
  // Changing the mocked property fires no event, so the test sends the one that a browser would.
  window.dispatchEvent(new Event('online'));
  // An empty store shows that the copy was delivered, as it is deleted only after that.
  await expect.poll(() => storedRecoveries.getAll()).toEqual([]);
  expect(items()).toEqual([]);
});

test('a copy whose page could not send it is left to the user, who may drop it', async () => {
  const { recoveryId } = await register({ manualUploadState: 'STANDBY' });
  // Hidden while its page is still expected to send it.
  expect(items()).toEqual([]);
  // Only this call moves the copy from `STANDBY` to the user.
  await endDirectRecordingUpload(recoveryId, new Error('refused'));
  expect(items()).toMatchObject([{ recoveryId, automatic: false }]);
  await deleteRecordingUploadRecovery(recoveryId);
  expect([items(), await storedRecoveries.getAll()]).toEqual([[], []]);
});

test('a part of a recording becomes a moment only when the user agrees', async () => {
  const { recoveryId } = await register({ partial: true, manualUploadState: 'ACTION_REQUIRED' });
  // Clears the requests made so far, so that the check below sees only those of the refused retry.
  await service.reset();
  expect(await retryRecordingUploadRecovery(recoveryId)).toBe(false);
  // The refusal comes before any call, so no moment is created without consent.
  expect(await service.requests()).toEqual([]);
  expect(await confirmNewMomentRecordingRecovery(recoveryId)).toBe(true);
  expect(await retryRecordingUploadRecovery(recoveryId)).toBe(true);
});

test('rebuilt live audio that has reached its moment leaves the device for good', async () => {
  // The name `lost` appears in the key, in the entry and after the colon of the idempotency key,
  // which ties the copy to its live audio.
  const key = `${keptRecordingPrefix(me)}lost`;
  localStorage.setItem(key, JSON.stringify({ id: 'lost', token: 'mine', recoveryOnly: true }));
  const { recoveryId } = await register({
    fallbackMoment: {
      title: 'Rebuilt',
      occurredAt: '2026-03-05T10:00:00Z',
      idempotencyKey: 'orphaned-pcm:lost',
    },
    manualUploadState: 'ACTION_REQUIRED',
  });
  // The copy is complete, but its idempotency key alone already makes the user's consent
  // necessary.
  expect(await retryRecordingUploadRecovery(recoveryId)).toBe(false);
  await confirmNewMomentRecordingRecovery(recoveryId);
  expect(await retryRecordingUploadRecovery(recoveryId)).toBe(true);
  expect(await storedRecoveries.getAll()).toEqual([]);
  // The entry is marked as delivered and not removed, so the test removes it itself.
  expect(JSON.parse(localStorage.getItem(key)!)).toMatchObject({ pcmRecoveryDelivered: true });
  localStorage.removeItem(key);
});

test('a recording that has grown is kept beside its shorter copy, and only the longer one is offered', async () => {
  const input = { segmentedLocalId: 'local', manualUploadState: 'ACTION_REQUIRED' } as const;
  const short = await register({ ...input, file: new File(['ab'], 'a.webm') });
  // Both are registered at once, against a stored copy of two bytes. The one of four bytes has
  // grown and gets its own id; the one of a single byte adds nothing and is given the id of the
  // existing copy.
  const [long, same] = await Promise.all([
    register({ ...input, file: new File(['abcd'], 'a.webm') }),
    register({ ...input, file: new File(['a'], 'a.webm') }),
  ]);
  expect(same.recoveryId).toBe(short.recoveryId);
  // The two-byte copy is hidden, not offered beside the longer one.
  expect(items().map(({ recoveryId }) => recoveryId)).toEqual([long.recoveryId]);
  // The same `segmentedLocalId` under another owner is rejected, so recordings of two users are
  // never joined.
  await expect(register({ ...input, ownerId: somebodyElse })).rejects.toThrow('identity conflict');
});
