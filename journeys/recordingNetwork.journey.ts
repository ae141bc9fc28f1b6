import type { Page } from '@playwright/test';
import { expectWhole, hearNewest, record, RecordingUser } from './support/recordingUser.ts';
import { expect, type JourneyService, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';
import { untilFetchedAhead } from './support/untilFetchedAhead.ts';

test.use(toneMicrophone);

/** Takes the network away. The browser alone would let open websockets live on. */
async function goOffline(page: Page, service: JourneyService) {
  await untilFetchedAhead(page);
  await page.context().setOffline(true);
  await service.cut();
}

test('a recording goes on while the network is away for half a minute', async ({
  context,
  page,
  service,
}) => {
  const recorder = await record(page, service, 4);
  await goOffline(page, service);
  // The recording stays at hand where a page cannot be fetched now.
  await page.getByRole('link', { name: 'All recordings' }).click();
  await expect(page.getByRole('button', { name: 'Stop recording' })).toBeVisible();
  await page.getByRole('button', { name: 'Open the recording' }).click();
  await recorder.reach(34);
  await context.setOffline(false);
  await recorder.reach(38);
  await recorder.stop();
  expectWhole(await hearNewest(page, service), { seconds: 37 });
});

test('a recording goes on while the service is down', async ({ page, service }) => {
  const recorder = await record(page, service, 3);
  await service.stop();
  await recorder.reach(6);
  await service.start();
  await recorder.reach(9);
  await recorder.stop();
  expectWhole(await hearNewest(page, service), { seconds: 8 });
});

test('a recording is whole when live transcription had to be given up', async ({
  page,
  service,
}) => {
  const recorder = await record(page, service, 3);
  await service.script('GET /ws/realtime/transcribe', { status: 503 }, 100);
  await service.cut();
  const transcript = page.getByRole('region', { name: 'Live transcript' });
  await expect(transcript.getByText('Live transcription stopped. Still recording.')).toBeVisible();
  await recorder.reach(9);
  await recorder.stop();
  expectWhole(await hearNewest(page, service), { seconds: 8 });
});

test('a recording that ends without a network waits on the device, says so, and is saved as soon as there is one', async ({
  context,
  page,
  service,
}) => {
  const recorder = await record(page, service, 3);
  await goOffline(page, service);
  await recorder.reach((await recorder.length()) + 3);
  const stopped = recorder.stop();
  const waiting = page.getByText('Recordings not uploaded yet: 1');
  await expect(waiting).toBeVisible();
  // Whoever wants to record again now is told why that cannot be, though the last recording is still being sent.
  await recorder.startButton.click();
  await expect(page.getByText('Check your network and try again')).toBeVisible();
  await context.setOffline(false);
  await stopped;
  await expect(waiting).toBeHidden();
  expectWhole(await hearNewest(page, service), { seconds: 5 });
});

test('a recording arrives whole, and once, when its upload is refused, late, and answered in vain', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  for (const call of ['/recording-uploads', '/recording-uploads/*:complete', '/moments/*/sources'])
    await service.script(`POST ${call}`, { drop: 'answer' });
  await service.script('PUT /objects/*', { status: 503 });
  await service.script('PUT /objects/*', { delayMs: 3000, drop: 'answer' });
  let uploads = 0;
  page.on('request', (request) => (uploads += request.method() === 'PUT' ? 1 : 0));
  const recorder = new RecordingUser(page);
  await recorder.start();
  await recorder.reach(5);
  await recorder.stop();
  expect(uploads).toBeGreaterThan(1);
  expectWhole(await hearNewest(page, service), { seconds: 4 });
});

test('a recording is whole although the service fails at everything for a while', async ({
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service, 3);
  await service.script('* *', { status: 500 }, 10_000);
  await service.cut();
  await recorder.reach(12);
  const stopped = recorder.stop();
  await new Promise((resolve) => setTimeout(resolve, 8000));
  await service.reset();
  await stopped;
  expectWhole(await hearNewest(page, service), { seconds: 11 });
});

test('who cannot be recorded without a live connection learns it at once, and records as soon as there is one', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await service.script('GET /ws/realtime/transcribe', { status: 503 }, 100);
  const recorder = new RecordingUser(page);
  await recorder.start();
  await expect(page.getByText('This network seems to block live connections')).toBeVisible();

  await service.reset();
  await recorder.startButton.click();
  await recorder.reach(5);
  await recorder.stop();
  expectWhole(await hearNewest(page, service), { seconds: 4 });
});

test('who records on a slow line sees that, and can end it, before the live view has come', async ({
  page,
  service,
}) => {
  await page.route('**/LiveSessionView-*', () => {});
  const recorder = await record(page, service, 3);
  await recorder.stop();
  expectWhole(await hearNewest(page, service), { seconds: 2 });
});
