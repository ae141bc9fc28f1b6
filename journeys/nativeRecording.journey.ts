/*
 * Drives recordings through simulated phone, HarmonyOS and desktop hosts, with the page fed by a
 * tone microphone. A test installs its host first and then signs in or starts a recorder, lets the
 * recording grow to a given length, and interrupts it or kills the application. Interruptions
 * reach the page as host events or as a changed visibility, and the calls that the page makes to
 * the host are read back with hostInputs(). What a killed application leaves behind travels in
 * `left` to the host of a second page. The tests end by checking the stored length, the number of
 * takes or the last transcribed word of the newest recording.
 */
import type { Page } from '@playwright/test';
import {
  answerFromHost,
  emitFromHost,
  hostInputs,
  installHost,
  killDesktopApplication,
  killPhoneApplication,
} from './support/hosts.ts';
import {
  expectWhole,
  lastWordOfNewest,
  secondsOfNewest,
  record,
  RecordingUser,
} from './support/recordingUser.ts';
import { expect, patientExpect, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';

test.use(toneMicrophone);

/**
 * Shared by the tests whose shell records natively. The iPhone tests add `platform: 'ios'` to it,
 * and the killed ones also add `left`.
 */
const phone = { microphone: 'granted', hasMicrophone: true } as const;

/** Changes the page's visibility, as locking or unlocking the phone does. */
const lock = (page: Page, isLocked: boolean) =>
  page.evaluate((hidden) => {
    // The own property covers the browser's getter on the prototype. It must be configurable,
    // because a second call on the same page defines it again and would otherwise throw. Only
    // `hidden` changes; `visibilityState` keeps its real value.
    Object.defineProperty(document, 'hidden', { configurable: true, value: hidden });
    // The tab's real visibility doesn't change, so the browser sends no event by itself. This one
    // doesn't bubble, so it reaches listeners on the document, but no bubbling listeners on the
    // window.
    document.dispatchEvent(new Event('visibilitychange'));
  }, isLocked);

/**
 * Tells the page what the system does to the recording. The tests send 'background', 'interrupted'
 * and 'resumable', in that order where they use them together.
 */
const emitLifecycle = (page: Page, phase: string) =>
  emitFromHost(page, 'RecordingKeepAlive', 'recordingLifecycle', { phase });

test("after a call, a phone's native recorder continues when the page is visible again", async ({
  page,
  service,
}) => {
  test.slow();
  // The host is installed before the sign-in, so that the application finds it when it starts.
  await installHost(page, 'installMobileShell', phone);
  await service.signIn(page);
  const recorder = new RecordingUser(page);
  await recorder.press();
  await recorder.untilTranscribed();
  await recorder.reach(5);
  const call = { state: 'interrupted', reason: 'call' };
  // The native recorder itself reports the call. No event follows for the end of the call, so the
  // return of the page at the second lock() is what has to make the recording continue.
  await emitFromHost(page, 'NativeRecorder', 'state', call);
  await expect(page.getByText('Paused because the sound was interrupted').first()).toBeVisible();
  await lock(page, true);
  // Wait until more than a second of sound is missing, so that the test can detect the pause in the recording.
  await page.waitForTimeout(2500);
  await lock(page, false);
  await recorder.reach(10);
  await recorder.stop();
  // The call splits the recording into two takes, one up to about five seconds and one after it.
  // The expected length is one second below the ten that were reached.
  expectWhole(await secondsOfNewest(page, service), { seconds: 9, takes: 2 });
  await expect.poll(() => hostInputs(page, 'NativeRecorder.discard')).toHaveLength(1);
});

test('a recording on a phone is saved at the next start after the application was killed', async ({
  context,
  page,
  service,
}) => {
  test.slow();
  await installHost(page, 'installMobileShell', phone);
  await service.signIn(page);
  const recorder = new RecordingUser(page);
  await recorder.press();
  await recorder.untilTranscribed();
  await recorder.reach(6);
  // Whatever the killed application leaves behind is kept here and has to be handed to the next
  // host. Without it, the second page would have nothing to recover.
  const left = await killPhoneApplication(page);

  // A page of the same context shares cookies and local storage with the killed one, so the test
  // doesn't sign in again.
  const next = await context.newPage();
  await installHost(next, 'installMobileShell', { ...phone, left });
  await next.goto(service.address);
  // The native recording is discarded during recovery. Waiting for that call first keeps the
  // length from being read while the recovery is still running.
  await patientExpect.poll(() => hostInputs(next, 'NativeRecorder.discard')).toHaveLength(1);
  expectWhole(await secondsOfNewest(next, service), { seconds: 5 });
});

test('a recording that was lost while its iPhone was locked has all words if its user finishes it', async ({
  context,
  page,
  service,
}) => {
  test.slow();
  const iPhone = { ...phone, platform: 'ios' } as const;
  await installHost(page, 'installMobileShell', iPhone);
  await service.signIn(page);
  const recorder = new RecordingUser(page);
  await recorder.press();
  // The first line of the transcript is complete.
  await recorder.reach(10);
  await lock(page, true);
  // Read before the application is killed, as the page can't be asked afterwards. It marks where
  // the part that the page saw ends.
  const lockedAt = await recorder.length();
  // The host goes on for 12 more seconds without the page, so these words can come only from what
  // it left behind.
  const left = await killPhoneApplication(page, { secondsWithoutPage: 12 });

  const next = await context.newPage();
  await installHost(next, 'installMobileShell', { ...iPhone, left });
  await next.goto(service.address);
  await next.getByRole('button', { name: 'Finish it' }).click();
  // If the length was 10 when the phone was locked, the last word must lie beyond 18. That is well
  // inside the 12 seconds that were added without the page, so a transcript that ends at the lock
  // fails.
  await patientExpect.poll(() => lastWordOfNewest(service)).toBeGreaterThan(lockedAt + 8);
});

test('an Android phone can record its own sound', async ({ page, service }) => {
  test.slow();
  await installHost(page, 'installMobileShell', phone);
  await service.signIn(page);
  // The source has to be chosen before the recorder is pressed, since the recording starts with
  // the source that is selected then.
  await page.getByRole('button', { name: /^Sound source/ }).click();
  await page.getByRole('option', { name: 'System audio', exact: true }).click();
  const recorder = new RecordingUser(page);
  await recorder.press();
  await recorder.untilTranscribed();
  // Each acknowledged piece contains a fifth of a second.
  const delivered = async () => (await hostInputs(page, 'SystemAudio.acknowledge')).length;
  // 25 pieces of a fifth of a second make 5 seconds of sound, which leaves one second above the 4
  // that are expected below.
  await expect.poll(delivered, { timeout: 60_000 }).toBeGreaterThanOrEqual(25);
  await recorder.stop();
  expectWhole(await secondsOfNewest(page, service), { seconds: 4 });
});

test('a locked iPhone continues to record by itself after a call', async ({ page, service }) => {
  test.slow();
  await installHost(page, 'installMobileShell', { ...phone, platform: 'ios' });
  await service.signIn(page);
  const recorder = new RecordingUser(page);
  await recorder.press();
  await recorder.untilTranscribed();
  await recorder.reach(5);
  await lock(page, true);
  // The page is already hidden when these events arrive, and it stays hidden until the second
  // resume has been counted. If it were unlocked earlier, its return could be what resumes the
  // recorder, as in the first test.
  await emitLifecycle(page, 'background');
  await emitLifecycle(page, 'interrupted');
  await expect(page.getByText('Paused because the sound was interrupted').first()).toBeVisible();
  await page.waitForTimeout(2500);
  await emitLifecycle(page, 'resumable');
  // The recorder is resumed once at the beginning, and once after the call.
  await expect.poll(() => hostInputs(page, 'NativeRecorder.resume')).toHaveLength(2);
  await lock(page, false);
  await recorder.reach(10);
  await recorder.stop();
  expectWhole(await secondsOfNewest(page, service), { seconds: 9, takes: 2 });
});

test('in an older iPhone shell, a recording pauses during a call and continues by itself', async ({
  page,
  service,
}) => {
  test.slow();
  // Unlike `phone`, these options say nothing about a microphone. The status that the host gives
  // below supplies the permission instead.
  await installHost(page, 'installMobileShell', { platform: 'ios' });
  await service.signIn(page);
  // In an older shell, the native recorder stops in the background, so the page records the sound itself.
  await answerFromHost(page, 'RecordingKeepAlive.getStatus', { microphone: 'granted' });
  const recorder = new RecordingUser(page);
  await recorder.press();
  await recorder.untilTranscribed();
  await recorder.reach(5);
  // The page stays visible throughout this test, so 'resumable' is the only signal that can
  // continue the recording.
  await emitLifecycle(page, 'interrupted');
  await expect(page.getByText('Paused because the sound was interrupted').first()).toBeVisible();
  await emitLifecycle(page, 'resumable');
  await recorder.reach(10);
  await recorder.stop();
  expectWhole(await secondsOfNewest(page, service), { seconds: 9, takes: 2 });
  // Although the recording has two takes, its local file is finalized once, at the end, and not at
  // the interruption.
  expect(await hostInputs(page, 'RecordingLocalFile.finalizeRecording')).toHaveLength(1);
});

test('on a HarmonyOS device, the user can continue an interrupted recording', async ({
  page,
  service,
}) => {
  test.slow();
  await installHost(page, 'installHarmonyHost', { microphone: 'granted' });
  const recorder = await record(page, service, 5);
  await recorder.untilTranscribed();
  // The event carries no data, and no event announces the end of the interruption. The recording
  // continues because the user resumes it in the next step.
  await emitFromHost(page, 'WebRecording', 'interruption');
  await recorder.resume();
  await recorder.reach(10);
  await recorder.stop();
  expectWhole(await secondsOfNewest(page, service), { seconds: 9, takes: 2 });
});

test('a recording on a desktop is saved at the next start after the application was killed', async ({
  context,
  page,
  service,
}) => {
  test.slow();
  await installHost(page, 'installDesktopShell');
  const recorder = await record(page, service, 6);
  await recorder.untilTranscribed();
  const left = await killDesktopApplication(page);

  const next = await context.newPage();
  await installHost(next, 'installDesktopShell', { left });
  await next.goto(service.address);
  // The application was killed after about 6 seconds, and 4 of them must have survived. The margin
  // is a second wider than in the phone's test.
  expectWhole(await secondsOfNewest(next, service), { seconds: 4 });
});
