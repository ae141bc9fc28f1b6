/*
 * Runs the same journey three times against a service that refuses live audio: record, reload, end
 * in one of three ways, then compare the seconds that were stored. The refusal starts without
 * being awaited, so recording and reload happen while it lasts, and its promise is awaited before
 * the comparison.
 */
import type { Page } from '@playwright/test';
import {
  expectWhole,
  secondsOfNewest,
  untilAllSent,
  record,
  type RecordingUser,
  recordedTitle,
} from './support/recordingUser.ts';
import { expect, type JourneyService, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';

test.use(toneMicrophone);

/** Makes the service refuse live audio for half a minute. Resolves when live audio is accepted again. */
async function refuseLiveAudio(service: JourneyService) {
  // The refusal must be in place before the cut, or the reconnection after it could succeed.
  await service.script('GET /ws/realtime/transcribe', { close: 1013 }, 1000);
  await service.cut();
  return new Promise((resolve) => setTimeout(resolve, 30_000)).then(() => service.reset());
}

const press = (page: Page, name: string) => page.getByRole('button', { name }).click();

for (const [ending, takes, end] of [
  ['finishes it', 1, (page: Page) => press(page, 'Finish it')],
  [
    'continues',
    2,
    async (page: Page, recorder: RecordingUser) => {
      await press(page, 'Continue recording');
      await expect(recorder.stopButton).toBeVisible();
      expect(await recorder.length()).toBeGreaterThanOrEqual(10);
      await recorder.reach(17);
      await recorder.stop();
    },
  ],
  ['does nothing', 1, async () => {}],
] as const) {
  test(`a recording whose live audio was refused is complete if its user reloads the page and ${ending}`, async ({
    page,
    service,
  }) => {
    test.setTimeout(240_000);
    const recorder = await record(page, service, 5);
    const acceptsAgain = refuseLiveAudio(service);
    await recorder.reach(12);
    await page.reload();
    await end(page, recorder);
    await acceptsAgain;
    await untilAllSent(page);
    // One take is left at about 12 seconds, so 11 are demanded. A continued recording goes on to
    // 17 and counts as two takes.
    expectWhole(await secondsOfNewest(page, service), { seconds: takes === 1 ? 11 : 17, takes });
    await page.goto(service.address);
    await expect(page.getByText(recordedTitle)).toHaveCount(1);
  });
}
