import { expectWhole, hearNewest, Recorder } from './support/recorder.ts';
import { test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';

test.use(toneMicrophone);

test('a recording arrives whole when the service cannot use the parts in which it was sent', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await service.script('POST *multipart:complete', {
    status: 409,
    body: { code: 'RECORDING_UPLOAD_CONFLICT', retry: { retryable: false } },
  });
  const recorder = new Recorder(page);
  await recorder.start();
  await recorder.reach(6);
  const segment = page.waitForResponse(/segments:initiate$/);
  await recorder.stop();
  await segment;
  expectWhole(await hearNewest(page, service), { seconds: 5 });
});
