/*
 * Checks that deleting the recordings of user 1 empties the stores that hold them and leaves those
 * of another user alone. Each test fills the stores for two users, calls `deleteRecordingsOf(1)`
 * and then reads the stores directly. Between them they cover uploads and live sound, conference
 * recordings with their backups, and the desktop folder.
 */
import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { readAllPcmFrames } from '#features/continuity/device/pcmStore.ts';
import {
  associatedRecordingId,
  associateRecording,
} from '#features/continuity/opening/associations.ts';
import { restoreRecordings } from '#features/continuity/opening/restoreRecordings.ts';
import { TestDevice } from '#features/continuity/testDevice.ts';
import {
  conferenceCheckpointKey,
  readCheckpoint,
  writeCheckpoint,
} from '#features/realtime/checkpoints/checkpointDatabase.ts';
import {
  readConferenceRecordingPointer,
  saveConferenceRecordingPointer,
} from '#features/recorderState/conference/recoveryPointer.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { closePage, startRecording } from '../capture/testRecording.ts';
import { storedFiles } from '../copies/fileDatabase.ts';
import { recordings } from '../copies/copyStore.ts';
import { keepFile } from '../copies/keepFile.ts';
import { findInIndex } from '../copies/momentIndex.ts';
import { deleteRecordingsOf } from './deleteRecordings.ts';
import { storedRecordings } from '#features/continuity/device/readRecordings.ts';

const whose = (kept: { ownerId: number }[]) => kept.map(({ ownerId }) => ownerId);

test('deletes all audio of one user from the device, and keeps that of other users', async () => {
  await service.reset();
  storeTokens(await service.signIn());
  const device = new TestDevice();
  await device.connect();
  await device.record(3);
  device.socket!.close();
  // Closing the socket and disposing of the recording leaves its sound on the device, as an
  // interrupted recording would.
  device.managed.dispose();
  for (const ownerId of [1, 2]) {
    const recording = await startRecording({ ownerId });
    await recording.stop();
    // The page closes without sending, so the recording stays behind as a copy, beside the one
    // that `keepFile` adds.
    await closePage(recording);
    const file = new File(['sound'], 'talk.webm');
    await keepFile({ ownerId, file, durationSec: 1, momentId: 7 });
  }

  await deleteRecordingsOf(1);
  // User 2 keeps two records, one from the recorder and one from `keepFile`, but only the latter
  // has an entry in `storedFiles`.
  expect(whose(await recordings.getAll())).toEqual([2, 2]);
  expect(whose(await storedFiles.getAll())).toEqual([2]);
  expect([1, 2].map((ownerId) => findInIndex(ownerId, 7) !== undefined)).toEqual([false, true]);
  expect(storedRecordings(1)).toEqual([]);
  expect(await readAllPcmFrames(device.managed.id)).toEqual([]);
});

test('deletes the user’s unfinished conference recordings, with their backups', async () => {
  const target = {
    conference_id: 1,
    conference_slug: 'summit',
    conference_name: 'Summit',
    session_id: 2,
    session_title: 'Opening',
  };
  const checkpoint = { segments: [{ id: '1', text: 'Welcome', translations: [] }] } as never;
  // The id 12 begins with 1, so keys matched by a prefix without a closing separator would take
  // the recordings of user 12 along.
  for (const userId of [1, 12]) {
    associateRecording(userId, target, `of-${userId}`);
    await writeCheckpoint(conferenceCheckpointKey(userId, target), checkpoint);
  }
  saveConferenceRecordingPointer(1, target);
  await deleteRecordingsOf(1);

  // Restoring brings back whatever the backups still hold. If only the main entry had been
  // deleted, `of-1` would reappear here.
  for (const userId of [1, 12]) await restoreRecordings(userId);
  expect([1, 12].map((userId) => associatedRecordingId(userId, target))).toEqual([
    undefined,
    'of-12',
  ]);
  expect(readConferenceRecordingPointer()).toBeUndefined();
  expect(await readCheckpoint(conferenceCheckpointKey(1, target))).toBeUndefined();
  expect(await readCheckpoint(conferenceCheckpointKey(12, target))).toEqual(checkpoint);
});

test('deletes the user’s files in the desktop folder, uploaded or not', async () => {
  installDesktopShell();
  const store = getLocalRecordingStore()!;
  for (const ownerId of ['1', '1', '2'])
    await store.save({
      filename: 'a.webm',
      mimeType: 'audio/webm',
      ownerId,
      bytes: new Uint8Array(1),
    });
  const [first] = await store.listPending('1');
  await store.markUploaded(first!.id, 5);
  await deleteRecordingsOf(1);
  // An uploaded file is no longer pending, so it is looked up by its id; an empty pending list
  // would not prove that it is gone.
  expect(await store.read(first!.id)).toBeNull();
  // The empty object matches any entry, so this checks only that user 2 still has exactly one
  // file.
  expect([await store.listPending('1'), await store.listPending('2')]).toMatchObject([[], [{}]]);
});
