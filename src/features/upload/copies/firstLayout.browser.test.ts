/*
 * Follows one recording from a hand-made version 1 database through the upgrade and the upload,
 * until its moment has the audio and the device has no copy left.
 */
import { service } from '#base/testing/service.ts';
import { deleteDB, openDB } from 'idb';
import { expect, test } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { activateRecordingUploadRecoveries } from '../recovery/unsentRecordings.ts';
import { sendRecordingOfMoment } from '../sending/sendNow.ts';
import { storedFiles } from './fileDatabase.ts';

test('uploads a recording that was stored by the first version of the application', async () => {
  await service.reset();
  storeTokens(await service.signIn('new@example.com'));
  const { id: momentId } = await momentsApi.createMoment({ title: 'Long ago' });
  const { id: finishedId } = await momentsApi.createMoment({ title: 'Arrived' });

  const name = 'vorlane-recording-recovery';
  // A leftover database with a higher version would make opening version 1 fail.
  await deleteDB(name);
  const old = await openDB(name, 1, {
    upgrade: (opened) =>
      void opened.createObjectStore('managed-recordings', { keyPath: 'momentId' }),
  });
  const blob = new Blob(['every second counts'], { type: 'audio/webm' });
  await old.put('managed-recordings', { momentId, blob, filename: 'old.webm', durationSec: 2 });
  // This row is already attached, so the upgrade must leave it out: two rows go in, and `getAll`
  // finds one.
  await old.put('managed-recordings', { momentId: finishedId, blob, attached: true });
  // An open connection to version 1 would block the upgrade.
  old.close();

  expect(await storedFiles.get(`legacy-moment-${momentId}`)).toMatchObject({
    ownerId: 0,
    filename: 'old.webm',
  });
  expect(await storedFiles.getAll()).toHaveLength(1);
  await activateRecordingUploadRecoveries(accessTokenUserId()!);
  expect(await sendRecordingOfMoment(momentId)).toBe('SAVED');
  expect((await momentsApi.getMoment(momentId)).sources).toHaveLength(1);
  // The copy may still be there when sending returns, so poll until it is gone.
  await expect.poll(() => storedFiles.getAll()).toEqual([]);
});
