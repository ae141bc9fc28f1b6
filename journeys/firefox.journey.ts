/*
 * Records in Firefox with a tone as input, interrupts the recording twice, and then checks what
 * arrived and whether it can be played from a chosen position. The seconds are counted after
 * everything was sent, because a late part would look like a gap.
 */
import { hasFirefox } from '../tools/commands/browser.mjs';
import {
  expectEachOnce,
  secondsOfNewest,
  untilAllSent,
  record,
  recordedTitle,
} from './support/recordingUser.ts';
import { expect, test } from './support/service.ts';
import { toneFirefox } from './support/tones.ts';

test.use(toneFirefox);
test.skip(!hasFirefox(), 'This machine has no Firefox');
test.skip(
  Boolean(process.env.TEST_NOW),
  'Firefox does not start at another moment than the true one',
);

test('a recording in Firefox is complete after a pause and a reload', async ({ page, service }) => {
  test.slow();
  const recorder = await record(page, service, 4);
  await recorder.pause();
  await recorder.resume();
  await recorder.reach(8);
  await page.reload();
  await page.getByRole('button', { name: 'Continue recording' }).click();
  await recorder.reach(12);
  await recorder.stop();
  await untilAllSent(page);
  // The start, the resumption after the pause and the continuation after the reload make three
  // takes.
  expectEachOnce(await secondsOfNewest(page, service), { seconds: 11, takes: 3 });

  await page.getByText(recordedTitle).first().click();
  const position = page.getByRole('slider', { name: 'Position in the recording' });
  await expect(position).toBeVisible();
  await position.fill('5');
  await page.getByRole('button', { name: 'Play the recording' }).click();
  // Passing 6 after starting from 5 shows that the playback really moves on.
  await expect.poll(async () => Number(await position.inputValue())).toBeGreaterThan(6);
});
