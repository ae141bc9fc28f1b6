/*
 * Takes the page away from a recording, or the disk space it needs, and checks that the sound can
 * still be completed. A page is closed, crashed or reloaded, and then the same browser context
 * opens the service again, because a new page there shares the storage of the lost one. The user
 * finishes or continues the recording from there, and expectKept waits for the upload before it
 * compares the stored sound. Each reload or change of tab that continues a recording adds a take,
 * while merely finishing it adds none.
 */
import type { Page } from '@playwright/test';
import { crash } from './support/hosts.ts';
import {
  expectWhole,
  secondsOfNewest,
  untilAllSent,
  record,
  RecordingUser,
  recordUntilFull,
  refuseSound,
  recordedTitle,
} from './support/recordingUser.ts';
import { expect, type JourneyService, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';

test.use(toneMicrophone);

/** Expects that the moment plays the whole recording, and that no sound is left on this device. */
async function expectKept(
  page: Page,
  service: JourneyService,
  recorded: { seconds: number; takes?: number },
) {
  // Wait first. Until the upload is done, the moment plays the live audio, and the comparison
  // would judge that instead.
  await untilAllSent(page);
  expectWhole(await secondsOfNewest(page, service), recorded);
}

// Closing is an orderly end, while a crash gives the page no chance to do anything last. Both must
// leave the same 5 of 6 seconds behind.
for (const [name, lose] of [
  ['was closed', (page: Page) => page.close()],
  ['has crashed', crash],
] as const) {
  test(`a recording whose tab ${name} can be finished in the next tab`, async ({
    context,
    page,
    service,
  }) => {
    test.slow();
    const recorder = await record(page, service, 6);
    await recorder.untilTranscribed();
    await lose(page);

    const next = await context.newPage();
    await next.goto(service.address);
    await next.getByRole('button', { name: 'Finish it' }).click();
    await expect(next.getByText('The recording is being saved')).toBeVisible();
    await expectKept(next, service, { seconds: 5 });
  });
}

test('another device can play the uploaded part of an interrupted recording, and gets the rest when the first device is back', async ({
  context,
  openDevice,
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service);
  const line = 'This is a sample conversation.';
  // The second sentence has begun, so the transcript contains the first one.
  await expect(page.getByText(/^The local/).first()).toBeVisible();
  // From here on the service gets no more sound, so the other device can play only what was
  // uploaded earlier. The six seconds added below exist on the first device alone.
  await refuseSound(service);
  const seconds = (await recorder.length()) + 6;
  await recorder.reach(seconds);
  await page.close();
  await service.reset();
  // Keep the original function, both for the shifted clock and for restoring it at the end.
  const { now } = Date;
  // The service runs in this process. Change its clock, so that the device seems to have been disconnected for more
  // than a minute.
  Date.now = () => now() + 70_000;
  try {
    const other = await openDevice();
    await service.signIn(other);
    await other.getByRole('link', { name: recordedTitle }).click();
    await expect(other.getByText('Open Vorlane there to upload the rest')).toBeVisible();
    await other.getByRole('tab', { name: 'Transcript' }).click();
    await expect(other.getByRole('tabpanel').getByText(line)).toBeVisible();
    // Some sound is enough here, since the rest is still on the first device.
    expect((await secondsOfNewest(other, service)).length).toBeGreaterThan(0);

    const next = await context.newPage();
    await next.goto(service.address);
    await next.getByRole('button', { name: 'Finish it' }).click();
    // The page was closed without a stop, so two seconds less than the length reached are
    // expected, not one.
    await expectKept(next, service, { seconds: seconds - 2 });
    // The other device was not reloaded, so its notice has to disappear by itself.
    await expect(other.getByText('Open Vorlane there to upload the rest')).toBeHidden();
    await expect(next.getByRole('link', { name: recordedTitle })).toHaveCount(1);
  } finally {
    // Restore the clock even if a step fails, because later tests in this process would otherwise
    // run 70 seconds ahead.
    Date.now = now;
  }
});

test('sound that had not reached the service when its page was closed is uploaded by the next page', async ({
  context,
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service);
  await recorder.untilTranscribed();
  await refuseSound(service);
  const seconds = (await recorder.length()) + 6;
  await recorder.reach(seconds);
  await page.close();
  await service.reset();

  const next = await context.newPage();
  await next.goto(service.address);
  // A locator is looked up anew at each use, so this one also finds the dialog when it opens a
  // second time.
  const question = next.getByRole('dialog', { name: 'Your recording was interrupted' });
  // Closing the question must not discard the recording. It can still be finished from its own
  // page, where the button opens the same question again.
  await question.getByRole('button', { name: 'Close' }).click();
  await next.getByRole('link', { name: recordedTitle }).click();
  await next.getByRole('main').getByRole('button', { name: 'Finish it' }).click();
  await question.getByRole('button', { name: 'Finish it' }).click();
  await expectKept(next, service, { seconds: seconds - 2 });
});

test('a recording can continue after each reload, and keeps its earlier sound', async ({
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service, 6);
  await recorder.untilTranscribed();
  // The recording goes from 6 to 11 to 16 seconds, with a reload before each step. Together with
  // the first part, that makes three takes and 15 expected seconds.
  for (const seconds of [11, 16]) {
    await page.reload();
    await page.getByRole('button', { name: 'Continue recording' }).click();
    await recorder.reach(seconds);
  }
  const transcript = page.getByRole('region', { name: 'Live transcript' });
  await expect(transcript.getByText('This is a sample conversation.')).toBeVisible();
  await recorder.stop();
  await expectKept(page, service, { seconds: 15, takes: 3 });
});

test('a paused recording is still paused after a reload, and can continue', async ({
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service, 5);
  await recorder.untilTranscribed();
  await recorder.pause();
  await page.reload();
  await expect(page.getByText('A recording is paused')).toBeVisible();
  await page.getByRole('button', { name: 'Continue recording' }).click();
  await recorder.reach(10);
  await recorder.stop();
  // One take ends with the pause and the other begins after the reload. The length continues from
  // 5 to 10 across them.
  await expectKept(page, service, { seconds: 9, takes: 2 });
});

test('a user can leave a paused recording, make a new one, and finish the old one later', async ({
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service, 5);
  await recorder.untilTranscribed();
  await recorder.pause();
  await page.reload();
  const offer = page.getByRole('dialog', { name: 'A recording is paused' });
  await offer.getByRole('button', { name: 'Close' }).click();
  await recorder.press();
  // The new recording counts from zero, so 4 seconds are expected, without the sound of the paused
  // one.
  await recorder.reach(5);
  await recorder.stop();
  expectWhole(await secondsOfNewest(page, service), { seconds: 4 });

  await page.reload();
  await offer.getByRole('button', { name: 'Finish it' }).click();
  await untilAllSent(page);
  // The paused recording is older than the one just made, so skip one newer recording to reach it.
  // It had 5 seconds when it was paused.
  expectWhole(await secondsOfNewest(page, service, { newer: 1 }), { seconds: 4 });
});

test('a recording whose page is reloaded during the upload is saved only once', async ({
  page,
  service,
}) => {
  test.slow();
  await service.signIn(page);
  // The long delay keeps the upload open, so that the reload is sure to interrupt it.
  await service.script('PUT /objects/*', { delayMs: 60_000 });
  const recorder = new RecordingUser(page);
  await recorder.start();
  await recorder.reach(5);
  // Listen before pressing stop, and reload only once a PUT has been sent. An earlier reload would
  // test an interrupted recording instead of an interrupted upload.
  const sending = page.waitForRequest((request) => request.method() === 'PUT');
  await recorder.stopButton.click();
  await sending;
  await page.reload();
  await expectKept(page, service, { seconds: 4 });
  await expect(page.getByText(recordedTitle)).toHaveCount(1);
});

test("a second tab can't record while the first one does, but can continue the recording after the first is closed", async ({
  context,
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service);
  await recorder.untilTranscribed();
  await recorder.reach(6);
  const other = await context.newPage();
  await other.goto(service.address);
  const otherRecorder = new RecordingUser(other);
  await otherRecorder.startButton.click();
  await expect(other.getByText('You are already recording in another window')).toBeVisible();
  // Read the length while the first tab is still open. The second tab continues from there and
  // adds its own take.
  const seconds = await recorder.length();
  await page.close();

  // The page may offer to continue the recording before the button is pressed. That dialog covers the button, so press
  // the one in the dialog instead.
  const offer = other.getByRole('button', { name: 'Continue recording' });
  // Both buttons can exist at once, and a click on a locator that matches two elements fails.
  // Taking the last match leaves one.
  const goOn = otherRecorder.startButton.or(offer).last();
  // The dialog may appear during an attempt and cover the button. The short timeout ends that
  // attempt, and the next one looks for the buttons again.
  await expect(() => goOn.click({ timeout: 5000 })).toPass();
  await otherRecorder.reach(seconds + 5);
  await otherRecorder.stop();
  await expectKept(other, service, { seconds: seconds + 4, takes: 2 });
});

test('a recording continues while the disk is full, and is saved without missing sound', async ({
  page,
  service,
}) => {
  test.slow();
  const { recorder, seconds, warning, makeRoom } = await recordUntilFull(page, service);
  // Eight seconds are recorded while the disk is full and about four more after there is room
  // again. All twelve must be in the result, less the usual second.
  await recorder.reach(seconds + 8);
  await makeRoom();
  await expect(warning).toBeHidden();
  await recorder.reach(seconds + 12);
  await recorder.stop();
  await expectKept(page, service, { seconds: seconds + 11 });
  await expect(page.getByText(recordedTitle)).toHaveCount(1);
});
