/*
 * Disturbs the time of a running recording, by moving the page's clock or by freezing the page,
 * and expects the saved sound to match what the recorder showed. Both tests start from a recording
 * of 4 seconds and go on recording after the disturbance.
 */
import { expectWhole, secondsOfNewest, record } from './support/recordingUser.ts';
import { expect, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';

test.use(toneMicrophone);

const minutes = 60_000;
const hours = 60 * minutes;

for (const [name, shift] of [
  // Less than ten minutes. After ten minutes without sound, the client assumes that the device was asleep.
  ['forward', 9 * minutes],
  ['back', -2 * hours],
] as const) {
  test(`a recording keeps its length when the clock of the device is set ${name}`, async ({
    page,
    service,
  }) => {
    const recorder = await record(page, service, 4);
    // This replaces the clock in the page only. The bound original is kept, because the new
    // function would otherwise call itself forever.
    await page.evaluate((difference) => {
      const now = Date.now.bind(Date);
      Date.now = () => now() + difference;
    }, shift);
    await recorder.reach(8);
    // A length that followed the clock would fail here: nine minutes forward add 540 seconds.
    expect(await recorder.length()).toBeLessThan(30);
    await recorder.stop();
    expectWhole(await secondsOfNewest(page, service), { seconds: 7 });
  });
}

test('a laptop that was closed for a while continues to record when it is opened', async ({
  context,
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service, 4);
  const devtools = await context.newCDPSession(page);
  await devtools.send('Page.setWebLifecycleState', { state: 'frozen' });
  await service.cut();
  await new Promise((resolve) => setTimeout(resolve, 15_000));
  await devtools.send('Page.setWebLifecycleState', { state: 'active' });
  // Read the length after the page wakes up, so the expected seconds don't depend on how much was
  // recorded while it was frozen.
  const seconds = await recorder.length();
  await recorder.reach(seconds + 5);
  await recorder.stop();
  expectWhole(await secondsOfNewest(page, service), { seconds: seconds + 4 });
});
