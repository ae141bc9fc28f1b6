/*
 * Breaks the connection between page and service in different ways during a recording: the browser
 * goes offline, the service stops, or chosen calls fail, lose their answers or hang. The recorder
 * has to keep counting meanwhile, and each test ends by comparing the stored sound with the length
 * reached, less one second. Faults set with service.script are in place before service.cut, so
 * that the page meets them when it connects again.
 */
import type { Page } from '@playwright/test';
import { expectWhole, secondsOfNewest, record, RecordingUser } from './support/recordingUser.ts';
import { expect, type JourneyService, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';
import { untilFetchedAhead } from './support/untilFetchedAhead.ts';

test.use(toneMicrophone);

/** Disconnects the page from the network. The browser alone would keep open WebSockets connected. */
async function goOffline(page: Page, service: JourneyService) {
  // This has to come first, since nothing more can be fetched once the context is offline.
  await untilFetchedAhead(page);
  await page.context().setOffline(true);
  await service.cut();
}

test('a recording continues while the network is missing for half a minute', async ({
  context,
  page,
  service,
}) => {
  const recorder = await record(page, service, 4);
  await goOffline(page, service);
  // Other pages can't be loaded now. The user must still be able to stop the recording.
  await page.getByRole('link', { name: 'All recordings' }).click();
  await expect(page.getByRole('button', { name: 'Stop recording' })).toBeVisible();
  await page.getByRole('button', { name: 'Open the recording' }).click();
  // The recording was at 4 seconds when the network went away, so reaching 34 means half a minute
  // offline. Four more seconds follow with the network back, which makes 38 reached and 37
  // expected.
  await recorder.reach(34);
  await context.setOffline(false);
  await recorder.reach(38);
  await recorder.stop();
  expectWhole(await secondsOfNewest(page, service), { seconds: 37 });
});

test('a recording continues while the service is down', async ({ page, service }) => {
  const recorder = await record(page, service, 3);
  // Here the browser stays online and only the service is gone. Three seconds are recorded before,
  // during and after the outage.
  await service.stop();
  await recorder.reach(6);
  await service.start();
  await recorder.reach(9);
  await recorder.stop();
  expectWhole(await secondsOfNewest(page, service), { seconds: 8 });
});

test('a recording is complete even if live transcription has stopped', async ({
  page,
  service,
}) => {
  const recorder = await record(page, service, 3);
  // The order matters: cutting the open connection makes the page connect again, and that attempt
  // must already meet the 503.
  await service.script('GET /ws/realtime/transcribe', { status: 503 }, 100);
  await service.cut();
  const transcript = page.getByRole('region', { name: 'Live transcript' });
  await expect(transcript.getByText('Live transcription stopped. Still recording.')).toBeVisible();
  await recorder.reach(9);
  await recorder.stop();
  expectWhole(await secondsOfNewest(page, service), { seconds: 8 });
});

test('a recording that ends without a network waits on the device, and is uploaded when the network is back', async ({
  context,
  page,
  service,
}) => {
  const recorder = await record(page, service, 3);
  await goOffline(page, service);
  await recorder.reach((await recorder.length()) + 3);
  // Don't await the stop here. The steps up to setOffline(false) must run while it is still
  // pending.
  const stopped = recorder.stop();
  const waiting = page.getByText('Recordings not uploaded yet: 1');
  await expect(waiting).toBeVisible();
  // A new recording can't start without a network. The user must see the reason, even while the last recording waits
  // for its upload.
  await recorder.startButton.click();
  await expect(page.getByText('Check your network and try again')).toBeVisible();
  await context.setOffline(false);
  await stopped;
  await expect(waiting).toBeHidden();
  // At least 3 seconds were recorded before going offline and 3 more after it, so 6 less one are
  // expected.
  expectWhole(await secondsOfNewest(page, service), { seconds: 5 });
});

test('a recording is saved completely and only once, in spite of errors, delays and lost responses', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // The service handles these calls but the answers are lost, so the page has to repeat calls that
  // have already taken effect. A repeat must not create a second recording or lose sound.
  for (const call of ['/recording-uploads', '/recording-uploads/*:complete', '/moments/*/sources'])
    await service.script(`POST ${call}`, { drop: 'answer' });
  await service.script('PUT /objects/*', { status: 503 });
  await service.script('PUT /objects/*', { delayMs: 3000, drop: 'answer' });
  let uploads = 0;
  // Counts each PUT that the page sends, repeats included. More than one shows that the faults
  // above really led to another attempt.
  page.on('request', (request) => (uploads += request.method() === 'PUT' ? 1 : 0));
  const recorder = new RecordingUser(page);
  await recorder.start();
  await recorder.reach(5);
  await recorder.stop();
  expect(uploads).toBeGreaterThan(1);
  expectWhole(await secondsOfNewest(page, service), { seconds: 4 });
});

test('a recording is complete even if all requests fail for a while', async ({ page, service }) => {
  test.slow();
  const recorder = await record(page, service, 3);
  await service.script('* *', { status: 500 }, 10_000);
  await service.cut();
  await recorder.reach(12);
  // The stop begins while all requests still fail, and the wait of 8 seconds keeps it that way for
  // a while. Only the reset lets it finish, so awaiting it here would block the test.
  const stopped = recorder.stop();
  await new Promise((resolve) => setTimeout(resolve, 8000));
  await service.reset();
  await stopped;
  expectWhole(await secondsOfNewest(page, service), { seconds: 11 });
});

test('a recording that needs a live connection shows an error without one, and can start when the connection works', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await service.script('GET /ws/realtime/transcribe', { status: 503 }, 100);
  const recorder = new RecordingUser(page);
  await recorder.start();
  await expect(page.getByText('This network seems to block live connections')).toBeVisible();

  // Remove the fault before the second attempt, which starts from the same page without a reload.
  await service.reset();
  await recorder.startButton.click();
  await recorder.reach(5);
  await recorder.stop();
  expectWhole(await secondsOfNewest(page, service), { seconds: 4 });
});

test('a recording can be stopped before the live view has loaded', async ({ page, service }) => {
  // A handler that neither continues, fulfils nor aborts the request leaves it hanging, so the
  // live view never loads during this test.
  await page.route('**/LiveSessionView-*', () => {});
  const recorder = await record(page, service, 3);
  await recorder.stop();
  expectWhole(await secondsOfNewest(page, service), { seconds: 2 });
});
