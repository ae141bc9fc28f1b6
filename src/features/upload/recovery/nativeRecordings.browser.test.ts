/*
 * Plays through two crashes of the mobile application and checks what the next start does with the
 * sound. The recording with saved metadata is uploaded into its moment without asking. The one
 * without metadata stays on the device until the user agrees.
 */
import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';
import { momentsApi } from '#models/moments/api.ts';
import { useRecordingUploadRecoveryNotices } from '../copies/notices.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';

/**
 * The recorder modules are imported inside the test, so that they are asked for only after this
 * shell is installed.
 */
const phone = installMobileShell();

test('uploads the recording of a crashed application, and asks the user about a recording without metadata', async () => {
  const { createNativeRecorderCapture } =
    await import('#features/microphone/native/nativeRecorderCapture.ts');
  const { saveNativeSessionMetadata } =
    await import('#features/microphone/native/sessionMetadata.ts');
  const { activateRecordingUploadRecoveries } = await import('./unsentRecordings.ts');
  const { recoverNativeRecordings } = await import('./nativeRecordings.ts');
  storeTokens(await service.signIn('new@example.com'));
  const ownerId = accessTokenUserId()!;
  const record = async () => {
    const capture = createNativeRecorderCapture(16_000, 'talk');
    await capture.start();
    return capture;
  };
  const hearAndDie = () => {
    // Ten blocks of 3200 samples make 32,000, which is two seconds at the rate of 16,000.
    for (let times = 0; times < 10; times += 1)
      phone.recorder.capture(new Int16Array(3200).fill(9));
    return phone.recorder.kill();
  };
  // This first recording gets no metadata, unlike the second.
  await record();
  await hearAndDie();
  const capture = await record();
  saveNativeSessionMetadata(capture.sessionId!, {
    ownerId,
    startedAt: '2026-03-05T09:20:00Z',
    title: 'On the phone',
    occurredAt: '2026-03-05T09:00:00Z',
    timeZone: 'Europe/Paris',
    idempotencyKey: 'phone',
  });
  await hearAndDie();

  await activateRecordingUploadRecoveries(ownerId);
  await recoverNativeRecordings(ownerId);
  expect(phone.inputsOf('NativeRecorder.discard')).toContainEqual({ sessionId: capture.sessionId });
  const find = async () =>
    (await momentsApi.listMoments()).moments.find(({ title }) => title === 'On the phone');
  await expect.poll(find).toBeDefined();
  // The name follows the start of the recording, not that of the moment: 09:20 UTC is 10:20 in
  // Paris in March. The extension is `wav` if the conversion to MP3 fails.
  const filename = /^recording-20260305-102000\.(mp3|wav)$/;
  const files = (await service.requests())
    .filter(({ call }) => call.endsWith('uploads:initiate'))
    .map(({ body }) => (body as { filename: string }).filename);
  // Exactly one upload: `keep` calls `deliverNow` only for a session with an identity.
  expect(files).toEqual([expect.stringMatching(filename)]);
  // The moment exists before its sound is uploaded, so wait until only the recording without metadata is left.
  const items = () => useRecordingUploadRecoveryNotices.getState().items;
  await expect.poll(items).toMatchObject([{ requiresNewMomentConfirmation: true }]);
});
