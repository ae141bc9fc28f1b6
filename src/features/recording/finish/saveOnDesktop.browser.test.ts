/*
 * Records with a desktop shell double against a test service, and checks what becomes of a
 * recording when the sign-in comes late, the moment is deleted or the disk fails. Each test starts
 * a take through the recorder store, polls until enough is recorded, stops it and polls for the
 * outcome. Disk failures are made by replacing methods of the shell's RecordingLocalFile plugin.
 * The tests share one shell and one set of stores: only the first two reset the service, and the
 * later ones go on with the second one's sign-in, so their order matters.
 */
import { service } from '#base/testing/service.ts';
import { expect, onTestFinished, test } from 'vitest';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { t } from '#i18n/texts.ts';
import { recorderActions } from '../recorderActions.ts';
import { runningTake } from '../take/take.ts';

registerRecorderActions(async () => recorderActions);

/**
 * Static imports are evaluated before any statement here, so the stores are imported dynamically
 * below, once the shell double is in place.
 */
const desktop = installDesktopShell();
const { useAuthStore } = await import('#features/account/session/authStore.ts');
const { momentsApi } = await import('#models/moments/api.ts');
const { getLocalRecordingStore } = await import('#hosts/desktop/recordingStore.ts');
const { useRecorderStore } = await import('#features/recorderState/recorderStore.ts');
const { useRecordingUploadJobStore } = await import('#features/upload/desktop/uploadJobStore.ts');
const { storeTokens } = await import('#transport/session/tokens.ts');

/**
 * Gives the current state at each call, so a poll has to call it again rather than keep one
 * result.
 */
const recorder = useRecorderStore.getState;
const soundsOf = async (momentId: number) =>
  (await momentsApi.getMoment(momentId)).sources.filter(({ type }) => type === 'audio');

test('uploads a recording that began before the application had signed in', async () => {
  await service.reset();
  await recorder().startRecording({ startNew: true });
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  // Signs in midway by storing tokens only. If the take has no owner, save() falls back to
  // accessTokenUserId() when it hydrates the upload jobs.
  storeTokens(await service.signIn());
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(1);
  recorder().stopRecording();
  await expect.poll(() => useRecordingUploadJobStore.getState().completedCount).toBe(1);
});

test('on the desktop, a recording is a file in the user’s folder, and is uploaded to its moment', async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await recorder().startRecording({ startNew: true });
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(3);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  expect(recorder().finishError).toBeUndefined();

  const momentId = recorder().lastSavedMomentId!;
  // The moment counts as saved before the upload is done, so its sound may arrive later and has to
  // be polled for.
  await expect.poll(() => soundsOf(momentId)).toHaveLength(1);
  const played = await getLocalRecordingStore()!.playbackForMoment(momentId);
  expect(played).toMatchObject({ filename: expect.stringMatching(/-\d{8}-\d{6}\.\w+$/) });
});

test('a recording whose moment was deleted elsewhere does not count as saved, and waits for the user', async () => {
  await recorder().startRecording({ startNew: true });
  // Without a moment id, save() would return before it asks whether the moment is gone.
  await expect.poll(() => recorder().activeMomentId).toBeDefined();
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(2);
  const { lastSound } = recorder();
  await momentsApi.deleteMoment(recorder().activeMomentId!);
  recorder().stopRecording();
  await expect.poll(() => recorder().finishError).toMatch('Save the audio as a new recording');
  // save() throws before it gets to showSound(), so the last sound must still be the same object.
  expect(recorder().lastSound).toBe(lastSound);
  const jobs = () => useRecordingUploadJobStore.getState().jobs;
  await expect.poll(jobs).toMatchObject([{ status: 'retryable', managedMomentId: undefined }]);
  // Leaves neither a job nor an error behind, since later tests expect finishError to be
  // undefined.
  await useRecordingUploadJobStore.getState().deleteJob(jobs()[0]!.id);
  recorder().clearFinishError();
});

test('writes a chunk that the disk has refused before all later ones', async () => {
  const files = desktop.plugins.RecordingLocalFile!;
  const append = files.append as (piece: { data: Uint8Array }) => Promise<{ ok: boolean }>;
  let isFull = false;
  const pieces: { data: Uint8Array; isWritten: boolean }[] = [];
  // Notes each attempt, refused ones too, so a chunk that is tried again appears more than once.
  files.append = (piece: { data: Uint8Array }) => {
    pieces.push({ data: piece.data, isWritten: !isFull });
    return isFull ? { ok: false } : append(piece);
  };
  await recorder().startRecording({ startNew: true });
  await expect.poll(() => pieces.length).toBeGreaterThan(1);
  isFull = true;
  const countRefused = () => pieces.filter(({ isWritten }) => !isWritten).length;
  await expect.poll(countRefused).toBeGreaterThan(1);
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });

  isFull = false;
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  // With the attempts A written, B refused, B refused, B written, C written, the first refusal is
  // at index 1 and the first write from there on is B again. Had C been written first, its bytes
  // would be compared with B's and differ.
  const refused = pieces.findIndex(({ isWritten }) => !isWritten);
  const firstWritten = pieces.slice(refused).find(({ isWritten }) => isWritten);
  expect(firstWritten?.data).toEqual(pieces[refused]!.data);
});

test('a recording continues in memory when its drive is removed, shows this, and is saved completely', async () => {
  const files = desktop.plugins.RecordingLocalFile!;
  const { append, discard } = files;
  onTestFinished(() => void Object.assign(files, { append, discard }));
  await recorder().startRecording({ startNew: true });
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(2);
  const isGone = () => Promise.reject(new Error('ENOENT: /Volumes/Talks'));
  Object.assign(files, { append: isGone, discard: isGone });
  await expect.poll(() => recorder().error).toBe(t('errors.folderSilent'));
  expect(recorder().phase).toBe('recording');
  // The count so far, taken while the take is still running. The uploaded sound must exceed it, so
  // it can't consist only of what came after the drive was gone unless that is larger still.
  const { capturedBytes } = runningTake()!.copies!;
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  expect(recorder().finishError).toBeUndefined();
  await expect.poll(() => soundsOf(recorder().lastSavedMomentId!)).toHaveLength(1);
  const [sound] = await soundsOf(recorder().lastSavedMomentId!);
  expect(sound!.size_bytes).toBeGreaterThan(capturedBytes);
});

test('stores a recording in the browser if the folder for recordings is missing', async () => {
  const files = desktop.plugins.RecordingLocalFile!;
  const { begin } = files;
  onTestFinished(() => void (files.begin = begin));
  // Fails before the first chunk, unlike the test above, where the drive goes in the middle of a
  // recording.
  files.begin = () => Promise.reject(new Error('ENOENT: /Volumes/Talks'));
  await recorder().startRecording({ startNew: true });
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(2);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  expect(recorder().finishError).toBeUndefined();
  await expect.poll(() => soundsOf(recorder().lastSavedMomentId!)).toHaveLength(1);
});

test('uploads a recording even if the disk refuses to store its moment at the end', async () => {
  const files = desktop.plugins.RecordingLocalFile!;
  const update = files.update as (change: { metadata: object }) => Promise<unknown>;
  onTestFinished(() => void (files.update = update));
  // Refuses only changes that carry this key, whatever its value; the others reach the real
  // method. save() reports a failed setManagedMoment() and goes on to the upload.
  files.update = (change: { metadata: object }) =>
    'realtimeFinalized' in change.metadata
      ? Promise.reject(new Error('EBUSY: /recordings'))
      : update(change);
  await recorder().startRecording({ startNew: true });
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(2);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  expect(recorder().finishError).toBeUndefined();
  await expect.poll(() => soundsOf(recorder().lastSavedMomentId!)).toHaveLength(1);
});
