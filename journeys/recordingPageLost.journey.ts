import type { Page } from '@playwright/test';
import { expectWhole, hearLastFile, hearNewest, Recorder, takesIn } from './support/recorder.ts';
import { expect, type JourneyService, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';

test.use(toneMicrophone);

async function crash(page: Page) {
  const crashed = page.waitForEvent('crash');
  page.goto('chrome://crash').catch(() => {});
  await crashed;
}

/** The service may have missed some of the live sound. What the lost page had kept is offered, and is whole. */
async function savePart(page: Page, service: JourneyService) {
  const attachment = page.waitForResponse(/\/moments\/\d+\/sources$/);
  await page.getByRole('button', { name: 'Save this part' }).click();
  await attachment;
  await expect(page.getByText(/\(partial recording\)$/)).toBeVisible();
  expectWhole(await hearNewest(page, service), { seconds: 4 });
}

/** Two minutes long a page that is gone could still be at work. */
const comeBackLater = (to: Page) =>
  to.addInitScript(() => {
    const now = Date.now.bind(Date);
    Date.now = () => now() + 3 * 60_000;
  });

for (const [name, lose] of [
  ['was closed', (page: Page) => page.close()],
  ['has crashed', crash],
] as const) {
  test(`a recording whose tab ${name} is finished in the next one`, async ({
    context,
    page,
    service,
  }) => {
    test.slow();
    await service.signIn(page);
    const recorder = new Recorder(page);
    await recorder.start();
    await recorder.beHeard();
    await recorder.reach(6);
    await lose(page);

    const next = await context.newPage();
    await comeBackLater(next);
    await next.goto(service.address);
    await next.getByRole('button', { name: 'Finish it' }).click();
    await expect(next.getByText('The recording is being saved')).toBeVisible();
    await savePart(next, service);
  });
}

test('a recording goes on after a reload, and has the sound from before', async ({
  page,
  service,
}) => {
  test.slow();
  await service.signIn(page);
  const recorder = new Recorder(page);
  await recorder.start();
  await recorder.beHeard();
  await recorder.reach(6);
  await comeBackLater(page);
  await page.reload();
  await page.getByRole('button', { name: 'Go on recording' }).click();
  await recorder.reach(12);
  await recorder.stop();
  expect(takesIn(await hearNewest(page, service))).toBe(2);
  expectWhole(await hearLastFile(page, service), { seconds: 3 });
  await savePart(page, service);
});

test('a second tab leaves a recording alone while the first has it, and goes on with it afterwards', async ({
  context,
  page,
  service,
}) => {
  test.slow();
  await service.signIn(page);
  const recorder = new Recorder(page);
  await recorder.start();
  await recorder.beHeard();
  const other = await context.newPage();
  await other.goto(service.address);
  const otherRecorder = new Recorder(other);
  await otherRecorder.startButton.click();
  await expect(other.getByText('The earlier recording can’t be continued right now')).toBeVisible();
  const seconds = await recorder.length();
  await page.close();

  await otherRecorder.startButton.click();
  await otherRecorder.reach(seconds + 5);
  await otherRecorder.stop();
  expect(takesIn(await hearNewest(other, service))).toBe(2);
  expectWhole(await hearLastFile(other, service), { seconds: 3 });
});

test('a full disk pauses the recording, and what was heard until then is saved', async ({
  context,
  page,
  service,
}) => {
  test.slow();
  const devtools = await context.newCDPSession(page);
  const { address: origin } = service;
  await devtools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 500_000 });
  await service.signIn(page);
  const recorder = new Recorder(page);
  await recorder.start();
  const notice = page.getByText('Paused because this device couldn’t save the recording').last();
  await expect(notice).toBeVisible({ timeout: 40_000 });
  const seconds = await recorder.length();
  await recorder.stop();
  expectWhole(await hearNewest(page, service), { seconds: seconds - 1 });
});
