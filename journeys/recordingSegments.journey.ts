/*
 * Makes the service refuse to complete a multipart upload and checks that the page then sends the
 * recording in segments, with no sound missing.
 */
import { expectWhole, secondsOfNewest, RecordingUser } from './support/recordingUser.ts';
import { expect, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';

test.use(toneMicrophone);

test("a recording is uploaded in segments if the service can't use its parts", async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // The error is marked as not retryable, so repeating the same call is no way out.
  await service.script('POST *multipart:complete', {
    status: 409,
    body: { code: 'RECORDING_UPLOAD_CONFLICT', retry: { retryable: false } },
  });
  const recorder = new RecordingUser(page);
  await recorder.start();
  await recorder.reach(6);
  let segments = 0;
  // Listen before the stop, so that no segment response is missed.
  page.on('response', (answer) => {
    if (answer.url().endsWith('segments:initiate')) segments += 1;
  });
  await recorder.stop();
  expect(segments).toBeGreaterThan(0);
  expectWhole(await secondsOfNewest(page, service), { seconds: 5 });
});
