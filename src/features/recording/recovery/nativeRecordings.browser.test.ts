/*
 * Tests how recordings that the phone has kept reach their moments after the page or the
 * application was lost. A simulated phone records and is killed, and the recovery then reads the
 * files from it, stores them as copies and uploads them to the test service. The metadata saved
 * with a session decides what follows: without it, or if others could hear the sound, a question
 * for the user appears among the notices instead of an upload. The simulated phone serves the
 * whole file, so the tests tell recordings apart by title or session id.
 */
import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';
import { t } from '#i18n/texts.ts';
import { momentsApi } from '#models/moments/api.ts';
import { shareApi } from '#models/shares/api.ts';
import { useRecordingUploadRecoveryNotices } from '#features/upload/copies/notices.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';

/**
 * Static imports are evaluated before this statement. The modules that are imported dynamically
 * below are therefore loaded with the shell already in place.
 */
const phone = installMobileShell();
const { createNativeRecorderCapture } =
  await import('#features/microphone/native/nativeRecorderCapture.ts');
const { noteWantedRecording, saveNativeSessionMetadata } =
  await import('#features/microphone/native/sessionMetadata.ts');
const { sessionsOfPage } = await import('#features/microphone/native/sessionsOfPage.ts');
const { storedFiles } = await import('#features/upload/copies/fileDatabase.ts');
const { activateRecordingUploadRecoveries } =
  await import('#features/upload/recovery/unsentRecordings.ts');
const { createRecordedMoment } = await import('#features/upload/sending/recordedMoment.ts');
const { recoverNativeRecordings } = await import('./nativeRecordings.ts');
const { wantPhoneSound } = await import('./wantPhoneSound.ts');

/**
 * The title is also the idempotency key. A moment made by a test and the recording with the same
 * title thus belong together, and `noteWantedRecording` can be called with the title.
 */
const identityOf = (title: string) => ({
  title,
  occurredAt: '2026-03-05T09:00:00Z',
  timeZone: 'Europe/Paris',
  idempotencyKey: title,
});

/** Makes a recording. Without a title, its metadata is missing. */
async function record(title?: string) {
  const capture = createNativeRecorderCapture(16_000, 'talk');
  await capture.start();
  const sessionId = capture.sessionId!;
  // Without metadata, `keepRecording` uses `unknownIdentity`, whose key makes the upload wait for
  // an answer.
  if (title)
    saveNativeSessionMetadata(sessionId, {
      ownerId: accessTokenUserId()!,
      startedAt: '2026-03-05T09:20:00Z',
      ...identityOf(title),
    });
  // At 16,000 samples per second, 3,200 samples of one channel last 0.2 seconds, so ten of them
  // make two seconds.
  for (let times = 0; times < 10; times += 1) phone.recorder.capture(new Int16Array(3200).fill(9));
  return capture;
}

/** Makes a recording whose application is killed, and returns the id of its session. */
async function loseRecording(title?: string): Promise<string> {
  const { sessionId } = await record(title);
  await phone.recorder.kill();
  // The next page doesn't know the recording.
  sessionsOfPage.delete(sessionId!);
  return sessionId!;
}

/**
 * The share gives the moment readers, so `createMomentAndCheckReaders` returns true for a
 * recording with this title.
 */
async function share(title: string): Promise<number> {
  const id = await createRecordedMoment(identityOf(title));
  await shareApi.createShare(id, { content_mode: 'follow_recording' });
  return id;
}

const soundsOf = async (momentId: number) =>
  (await momentsApi.getMoment(momentId)).sources?.length ?? 0;

test('uploads the recording of a crashed application, and asks the user about one that others could hear or that has no metadata', async () => {
  storeTokens(await service.signIn('new@example.com'));
  const ownerId = accessTokenUserId()!;
  await loseRecording();
  const privateSession = await loseRecording('Private');
  await loseRecording('Shared');
  await loseRecording('Finished');
  const sharedId = await share('Shared');
  const finishedId = await share('Finished');
  // The user may finish the recording before the phone has handed over its file.
  noteWantedRecording('Finished');

  await activateRecordingUploadRecoveries(ownerId);
  await recoverNativeRecordings(ownerId);
  // The private recording is stored in the browser, so the phone may delete its own file.
  expect(phone.inputsOf('NativeRecorder.discard')).toContainEqual({ sessionId: privateSession });
  const findPrivate = async () =>
    (await momentsApi.listMoments()).moments.find(({ title }) => title === 'Private');
  await expect.poll(async () => soundsOf((await findPrivate())!.id)).toBe(1);
  await expect.poll(() => soundsOf(finishedId)).toBe(1);
  // The metadata says 09:20 UTC, which is 10:20 in Paris in March. If the conversion to MP3 fails,
  // `readFile` returns the plain file, so both extensions are possible.
  const filename = /^recording-20260305-102000\.(mp3|wav)$/;
  const files = (await service.requests())
    .filter(({ call }) => call.endsWith('uploads:initiate'))
    .map(({ body }) => (body as { filename: string }).filename);
  // Only "Private" and "Finished" are uploaded. The other two wait for the user.
  expect(files).toEqual(Array.from({ length: 2 }, () => expect.stringMatching(filename)));
  const items = () => useRecordingUploadRecoveryNotices.getState().items;
  const question = { requiresNewMomentConfirmation: true };
  const reason = { lastError: t('recordingRecovery.notPublished') };
  await expect.poll(items).toMatchObject([question, { ...question, ...reason }]);

  // Each return to the page uploads what is left on this device.
  await activateRecordingUploadRecoveries(ownerId);
  // The question is still open, so another round of uploads must not publish the sound.
  expect(await soundsOf(sharedId)).toBe(0);
  await wantPhoneSound(ownerId, 'Shared');
  await expect.poll(() => soundsOf(sharedId)).toBe(1);
  // The answer for "Shared" leaves the question about the recording without metadata in place.
  await expect.poll(items).toMatchObject([question]);
});

test('asks again before others can hear what was recorded after the user had continued a lost recording', async () => {
  const momentId = await share('Continued');
  await loseRecording('Continued');
  noteWantedRecording('Continued');
  // This session begins after the call above, so its own metadata is not marked as wanted,
  // although it has the same key as the first one.
  const evening = await loseRecording('Continued');
  await recoverNativeRecordings(accessTokenUserId()!);
  const { items } = useRecordingUploadRecoveryNotices.getState();
  const question = {
    id: expect.stringContaining(evening),
    lastError: t('recordingRecovery.notPublished'),
  };
  expect(items).toContainEqual(expect.objectContaining(question));
  // The one sound is that of the first session, which the user had continued.
  await expect.poll(() => soundsOf(momentId)).toBe(1);
});

// `createMomentAndCheckReaders` returns false for a `MomentGoneError`, so the question comes from
// the upload and gives another reason than a shared moment would.
test('asks whether the sound becomes a new moment if the user has deleted the recording elsewhere', async () => {
  await momentsApi.deleteMoment(await createRecordedMoment(identityOf('Deleted')));
  await loseRecording('Deleted');
  await recoverNativeRecordings(accessTokenUserId()!);
  const reason = { lastError: t('recordingRecovery.attachmentUnavailable') };
  const items = () => useRecordingUploadRecoveryNotices.getState().items;
  await expect.poll(items).toContainEqual(expect.objectContaining(reason));
});

const discarded = () => phone.inputsOf('NativeRecorder.discard') as { sessionId: string }[];

test('when the user returns, uploads a file that the phone could not hand over, but none that the page has', async () => {
  const heldId = await createRecordedMoment(identityOf('Held'));
  const refusedId = await createRecordedMoment(identityOf('Refused'));
  await (await record('Held')).stop();
  const refused = await record('Refused');
  const { appshell } = window as unknown as { appshell: { fileAddress(path: string): string } };
  // Only the first read gets an empty file. The recovery can read the real one later.
  vi.spyOn(appshell, 'fileAddress').mockReturnValueOnce(URL.createObjectURL(new Blob()));
  await expect(refused.stop()).rejects.toThrow('empty');

  // The listener at the end of `nativeRecordings.ts` starts the recovery. The test doesn't call it
  // directly.
  window.dispatchEvent(new Event('focus'));
  await expect.poll(() => soundsOf(refusedId)).toBe(1);
  // `stop` has already given this file to the page, and the test doesn't upload it. A sound here
  // would mean that the recovery took the file again.
  expect(await soundsOf(heldId)).toBe(0);
});

test("deletes the phone's copy only when the moment has the sound if the browser's storage is full", async () => {
  const momentId = await createRecordedMoment(identityOf('Full'));
  const full = vi.spyOn(storedFiles, 'put').mockRejectedValue(new Error('QuotaExceededError'));
  const sessionId = await loseRecording('Full');
  const { addMomentSource } = momentsApi;
  // The check runs just before the moment gets the sound. A phone file that was deleted by then
  // would have been the only copy on a disk.
  const adding = vi.spyOn(momentsApi, 'addMomentSource').mockImplementation((...source) => {
    expect(discarded()).not.toContainEqual({ sessionId });
    return addMomentSource(...source);
  });
  await recoverNativeRecordings(accessTokenUserId()!);
  await expect.poll(discarded).toContainEqual({ sessionId });
  expect(await soundsOf(momentId)).toBe(1);
  adding.mockRestore();
  full.mockRestore();
});

// `createMomentAndCheckReaders` compares the owner with the current period before it creates
// anything, and throws if they differ. `keepRecording` then never tells the phone that it may
// delete the file.
test("does not create a moment for the next user if the phone hands over a recording after its user's sign-out", async () => {
  const sessionId = await loseRecording('Earlier user');
  const earlierId = accessTokenUserId()!;
  storeTokens(await service.signIn());
  await activateRecordingUploadRecoveries(accessTokenUserId()!);
  await recoverNativeRecordings(earlierId);
  const titles = (await momentsApi.listMoments()).moments.map(({ title }) => title);
  expect(titles).not.toContain('Earlier user');
  // The earlier user gets the recording at the next sign-in.
  expect(discarded()).not.toContainEqual({ sessionId });
});
