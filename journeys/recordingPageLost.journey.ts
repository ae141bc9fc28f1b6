import type { Page } from '@playwright/test';
import { expectWhole, hearNewest, Recorder, refuseSound } from './support/recorder.ts';
import { expect, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';

test.use(toneMicrophone);

async function crash(page: Page) {
  const crashed = page.waitForEvent('crash');
  page.goto('chrome://crash').catch(() => {});
  await crashed;
}

test('a recording goes on after a reload, and has the sound from before', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const recorder = new Recorder(page);
  await recorder.start();
  await recorder.reach(5);
  await page.reload();
  await page.getByRole('button', { name: 'Go on recording' }).click();
  await recorder.reach(10);
  await recorder.stop();
  expectWhole(await hearNewest(page, service), { takes: 2, seconds: 9 });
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
    await service.signIn(page);
    const recorder = new Recorder(page);
    await recorder.start();
    await recorder.reach(5);
    await lose(page);

    const next = await context.newPage();
    await next.goto(service.address);
    await next.getByRole('button', { name: 'Finish it' }).click();
    await expect(next.getByText('The recording is being saved')).toBeVisible();
    expectWhole(await hearNewest(next, service), { seconds: 4 });
  });
}

test('what the service never heard of a lost recording is saved from the device', async ({
  context,
  page,
  service,
}) => {
  await service.signIn(page);
  const recorder = new Recorder(page);
  await recorder.start();
  await recorder.reach(2);
  await refuseSound(service);
  await recorder.reach(7);
  await page.close();

  await service.reset();
  const next = await context.newPage();
  // Until then the lost page could still be at work.
  await next.clock.install({ time: Date.now() + 3 * 60_000 });
  await next.goto(service.address);
  await next.getByRole('button', { name: 'Finish it' }).click();
  const attachment = next.waitForResponse(/\/moments\/\d+\/sources$/);
  await next.getByRole('button', { name: 'Save this part' }).click();
  await attachment;
  await expect(next.getByText(/\(partial recording\)$/)).toBeVisible();
  expectWhole(await hearNewest(next, service), { seconds: 6 });
});

test('a second tab leaves a recording alone while the first has it, and goes on with it afterwards', async ({
  context,
  page,
  service,
}) => {
  await service.signIn(page);
  const recorder = new Recorder(page);
  await recorder.start();
  const other = await context.newPage();
  await other.goto(service.address);
  const otherRecorder = new Recorder(other);
  await otherRecorder.startButton.click();
  await expect(other.getByText('The earlier recording can’t be continued right now')).toBeVisible();
  await recorder.reach(5);
  await page.close();

  await otherRecorder.startButton.click();
  await otherRecorder.reach(10);
  await otherRecorder.stop();
  expectWhole(await hearNewest(other, service), { takes: 2, seconds: 9 });
});

test('a full disk pauses the recording, and what was heard until then is saved', async ({
  context,
  page,
  service,
}) => {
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
