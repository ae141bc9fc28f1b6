import type { Page } from '@playwright/test';
import {
  answerFromHost,
  emitFromHost,
  hostInputs,
  installHost,
  killDesktopApplication,
  killPhoneApplication,
} from './support/hosts.ts';
import { expectWhole, hearNewest, record, RecordingUser } from './support/recordingUser.ts';
import { expect, patientExpect, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';

test.use(toneMicrophone);

const phone = { microphone: 'granted', hasMicrophone: true } as const;

/** Locks the phone, or unlocks it. */
const lock = (page: Page, isLocked: boolean) =>
  page.evaluate((hidden) => {
    Object.defineProperty(document, 'hidden', { configurable: true, value: hidden });
    document.dispatchEvent(new Event('visibilitychange'));
  }, isLocked);

const tellIphone = (page: Page, phase: string) =>
  emitFromHost(page, 'RecordingKeepAlive', 'recordingLifecycle', { phase });

test('a phone records by itself, and goes on when it is seen again after a call', async ({
  page,
  service,
}) => {
  test.slow();
  await installHost(page, 'installMobileShell', phone);
  await service.signIn(page);
  const recorder = new RecordingUser(page);
  await recorder.press();
  await recorder.beHeard();
  await recorder.reach(5);
  const call = { state: 'interrupted', reason: 'call' };
  await emitFromHost(page, 'NativeRecorder', 'state', call);
  await expect(page.getByText('Paused because the sound was interrupted').first()).toBeVisible();
  await lock(page, true);
  // Long enough for a whole second to be missing, by which the pause is heard.
  await page.waitForTimeout(2500);
  await lock(page, false);
  await recorder.reach(10);
  await recorder.stop();
  expectWhole(await hearNewest(page, service), { seconds: 9, takes: 2 });
  await expect.poll(() => hostInputs(page, 'NativeRecorder.discard')).toHaveLength(1);
});

test('what a phone has recorded until its application was killed is saved at the next start', async ({
  context,
  page,
  service,
}) => {
  test.slow();
  await installHost(page, 'installMobileShell', phone);
  await service.signIn(page);
  const recorder = new RecordingUser(page);
  await recorder.press();
  await recorder.beHeard();
  await recorder.reach(6);
  const left = await killPhoneApplication(page);

  const next = await context.newPage();
  await installHost(next, 'installMobileShell', { ...phone, left });
  await next.goto(service.address);
  await patientExpect.poll(() => hostInputs(next, 'NativeRecorder.discard')).toHaveLength(1);
  expectWhole(await hearNewest(next, service), { seconds: 5 });
});

test('an Android phone records what it plays', async ({ page, service }) => {
  test.slow();
  await installHost(page, 'installMobileShell', phone);
  await service.signIn(page);
  await page.getByRole('button', { name: /^Sound source/ }).click();
  await page.getByRole('option', { name: 'System audio', exact: true }).click();
  const recorder = new RecordingUser(page);
  await recorder.press();
  await recorder.beHeard();
  // A fifth of a second each.
  const delivered = async () => (await hostInputs(page, 'SystemAudio.acknowledge')).length;
  await expect.poll(delivered, { timeout: 60_000 }).toBeGreaterThanOrEqual(25);
  await recorder.stop();
  expectWhole(await hearNewest(page, service), { seconds: 4 });
});

test('a locked iPhone records, and goes on by itself after a call', async ({ page, service }) => {
  test.slow();
  await installHost(page, 'installMobileShell', { ...phone, platform: 'ios' });
  await service.signIn(page);
  const recorder = new RecordingUser(page);
  await recorder.press();
  await recorder.beHeard();
  await recorder.reach(5);
  await lock(page, true);
  await tellIphone(page, 'background');
  await tellIphone(page, 'interrupted');
  await expect(page.getByText('Paused because the sound was interrupted').first()).toBeVisible();
  await page.waitForTimeout(2500);
  await tellIphone(page, 'resumable');
  // Once at the beginning, and once after the call.
  await expect.poll(() => hostInputs(page, 'NativeRecorder.resume')).toHaveLength(2);
  await lock(page, false);
  await recorder.reach(10);
  await recorder.stop();
  expectWhole(await hearNewest(page, service), { seconds: 9, takes: 2 });
});

test('a page that records pauses while an iPhone rings, and goes on by itself', async ({
  page,
  service,
}) => {
  test.slow();
  await installHost(page, 'installMobileShell', { platform: 'ios' });
  await service.signIn(page);
  // An older shell, whose own recorder stops in the background.
  await answerFromHost(page, 'RecordingKeepAlive.getStatus', { microphone: 'granted' });
  const recorder = new RecordingUser(page);
  await recorder.press();
  await recorder.beHeard();
  await recorder.reach(5);
  await tellIphone(page, 'interrupted');
  await expect(page.getByText('Paused because the sound was interrupted').first()).toBeVisible();
  await tellIphone(page, 'resumable');
  await recorder.reach(10);
  await recorder.stop();
  expectWhole(await hearNewest(page, service), { seconds: 9, takes: 2 });
  expect(await hostInputs(page, 'RecordingLocalFile.finalizeRecording')).toHaveLength(1);
});

test('a HarmonyOS device interrupts a recording, and its user goes on with it', async ({
  page,
  service,
}) => {
  test.slow();
  await installHost(page, 'installHarmonyHost', { microphone: 'granted' });
  const recorder = await record(page, service, 5);
  await recorder.beHeard();
  await emitFromHost(page, 'WebRecording', 'interruption');
  await recorder.resume();
  await recorder.reach(10);
  await recorder.stop();
  expectWhole(await hearNewest(page, service), { seconds: 9, takes: 2 });
});

test('what a desktop has recorded until its application was killed is saved at the next start', async ({
  context,
  page,
  service,
}) => {
  test.slow();
  await installHost(page, 'installDesktopShell');
  const recorder = await record(page, service, 6);
  await recorder.beHeard();
  const left = await killDesktopApplication(page);

  const next = await context.newPage();
  await installHost(next, 'installDesktopShell', { left });
  await next.goto(service.address);
  expectWhole(await hearNewest(next, service), { seconds: 4 });
});
