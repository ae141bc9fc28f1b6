import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';
import { momentsApi } from '#models/moments/api.ts';
import { shareApi } from '#models/shares/api.ts';
import { useRecordingUploadRecoveryNotices } from '#features/upload/copies/notices.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';

const phone = installMobileShell();
const { createNativeRecorderCapture } =
  await import('#features/microphone/native/nativeRecorderCapture.ts');
const { saveNativeSessionMetadata } =
  await import('#features/microphone/native/sessionMetadata.ts');
const { activateRecordingUploadRecoveries } =
  await import('#features/upload/recovery/unsentRecordings.ts');
const { createRecordedMoment } = await import('#features/upload/sending/recordedMoment.ts');
const { recoverNativeRecordings } = await import('./nativeRecordings.ts');
const { wantPhoneSound } = await import('./wantPhoneSound.ts');

const identityOf = (title: string) => ({
  title,
  occurredAt: '2026-03-05T09:00:00Z',
  timeZone: 'Europe/Paris',
  idempotencyKey: title,
});

/** Makes a recording whose application is killed. Without a title, its metadata is missing. */
async function record(title?: string): Promise<string> {
  const capture = createNativeRecorderCapture(16_000, 'talk');
  await capture.start();
  const sessionId = capture.sessionId!;
  if (title)
    saveNativeSessionMetadata(sessionId, {
      ownerId: accessTokenUserId()!,
      startedAt: '2026-03-05T09:20:00Z',
      ...identityOf(title),
    });
  for (let times = 0; times < 10; times += 1) phone.recorder.capture(new Int16Array(3200).fill(9));
  await phone.recorder.kill();
  return sessionId;
}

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
  await record();
  const privateSession = await record('Private');
  await record('Shared');
  await record('Finished');
  const sharedId = await share('Shared');
  const finishedId = await share('Finished');
  // The user may finish the recording before the phone has handed over its file.
  await wantPhoneSound(ownerId, 'Finished');

  await activateRecordingUploadRecoveries(ownerId);
  await recoverNativeRecordings(ownerId);
  expect(phone.inputsOf('NativeRecorder.discard')).toContainEqual({ sessionId: privateSession });
  const findPrivate = async () =>
    (await momentsApi.listMoments()).moments.find(({ title }) => title === 'Private');
  await expect.poll(async () => soundsOf((await findPrivate())!.id)).toBe(1);
  await expect.poll(() => soundsOf(finishedId)).toBe(1);
  const filename = /^recording-20260305-102000\.(mp3|wav)$/;
  const files = (await service.requests())
    .filter(({ call }) => call.endsWith('uploads:initiate'))
    .map(({ body }) => (body as { filename: string }).filename);
  expect(files).toEqual(Array.from({ length: 2 }, () => expect.stringMatching(filename)));
  const items = () => useRecordingUploadRecoveryNotices.getState().items;
  const question = { requiresNewMomentConfirmation: true };
  await expect.poll(items).toMatchObject([question, question]);

  // Each return to the page uploads what is left on this device.
  await activateRecordingUploadRecoveries(ownerId);
  expect(await soundsOf(sharedId)).toBe(0);
  await wantPhoneSound(ownerId, 'Shared');
  await expect.poll(() => soundsOf(sharedId)).toBe(1);
  await expect.poll(items).toMatchObject([question]);
});
