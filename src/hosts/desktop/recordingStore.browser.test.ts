/*
 * Runs the recording store against a double of the desktop shell, from saving a recording to its
 * upload, and through failures on the way. A new double is installed before each test, and single
 * answers of its plugins can be replaced to provoke errors.
 */
import { beforeEach, expect, test } from 'vitest';
import { installDesktopShell } from '../doubles/desktop.ts';
import type { HostDouble } from '../doubles/plugins.ts';
import type { LocalRecordingStore } from './adapters.ts';
import { getLocalRecordingStore } from './recordingStore.ts';

let host: HostDouble;
let store: LocalRecordingStore;
const talk = { filename: 'talk.webm', mimeType: 'audio/webm', title: 'Talk', durationSec: 60 };
const bytes = Uint8Array.of(1, 2, 3);

// The shell comes first, because the store is obtained without an argument and has to find it in
// place.
beforeEach(() => {
  host = installDesktopShell();
  store = getLocalRecordingStore()!;
});

test('a saved recording waits for its upload, and is kept for playback afterwards', async () => {
  const { id } = await store.save({ ...talk, bytes, ownerId: '7' });
  expect(await store.listPending('7')).toMatchObject([{ id, title: 'Talk', status: 'pending' }]);
  expect((await store.read(id))?.bytes).toEqual(bytes);

  await store.setUploadCheckpoint(id, { clientUploadKey: 'k' });
  await store.markUploaded(id, 42);
  expect(await store.listPending('7')).toEqual([]);
  expect(await store.playbackForMoment(42)).toMatchObject({ filename: 'talk.webm' });
  // Once uploaded, the recording takes no more checkpoints and can't be deleted as a pending one,
  // so the file stays for playback.
  expect(await store.setUploadCheckpoint(id, { clientUploadKey: 'k' })).toBe(false);
  expect(await store.deletePending(id)).toBe(false);
});

test('a recording without an owner is assigned to the first user who asks', async () => {
  await store.save({ ...talk, bytes });
  await store.save({ ...talk, bytes, ownerId: 'other' });
  // The order of these calls matters. User 7 asks first and gets the recording without an owner,
  // so nothing is left for user 8. Without a user, both recordings are listed.
  expect(await store.listPending('7')).toHaveLength(1);
  expect(await store.listPending('8')).toEqual([]);
  expect(await store.listPending()).toHaveLength(2);
});

test('counts failed uploads, except those that the user started', async () => {
  const { id } = await store.save({ ...talk, bytes, ownerId: '7' });
  await store.markRetryable(id, ' offline ');
  await store.markRetryable(id, 'refused', { manual: true, permanent: true });
  await store.markRetryable(id);
  const [waiting] = await store.listPending('7');
  // Of three failures, the manual one isn't counted, which leaves 2. The permanent mark from the
  // second call survives the third, but its error text doesn't, as the third call gives none.
  expect(waiting).toMatchObject({ status: 'retryable', autoAttempts: 2, permanentError: true });
  expect(waiting?.error).toBeUndefined();
});

// A thrown error keeps its own message. An answer that merely reports failure, by `ok: false` or a
// missing recording, gets a message from the store.
test.each([
  ['RecordingLocalFile.append', new Error('disk full'), 'disk full'],
  ['RecordingLocalFile.append', { ok: false }, 'Recording could not be written'],
  ['RecordingLocalFile.finalizeRecording', {}, 'Recording contains no audio'],
])('deletes an incomplete recording after an error in %s', async (method, answer, message) => {
  host.answer(method, answer);
  await expect(store.save({ ...talk, bytes })).rejects.toThrow(message);
  // Listed without a user, so a leftover would show up whoever owned it.
  expect(await store.listPending()).toEqual([]);
});
