import { type JourneyService, patientExpect as expect, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';
import { untilFilmed } from './support/untilFilmed.ts';

test.use(toneMicrophone);
// Encoding the video of one broadcast keeps several processors busy. So these tests take long, and only one runs at a
// time.
test.describe.configure({ timeout: 480_000, lock: 'broadcast' });

/** Returns the path of a session that was not broadcast yet. */
async function addressOfWorkshop(service: JourneyService): Promise<string> {
  const answer = await fetch(`${service.address}/api/v1/conferences/harbour-day/sessions`);
  const { sessions } = (await answer.json()) as {
    sessions: { sessions: { sessionId: string; title: string }[] };
  };
  const { sessionId } = sessions.sessions.find(({ title }) => title.startsWith('Build a tide'))!;
  return `/meetings/harbour-day/sessions/${sessionId}`;
}

test("the audience can see the organizer's video and read the transcript", async ({
  page,
  service,
  openDevice,
}) => {
  const address = await addressOfWorkshop(service);
  await service.signIn(page);
  await page.goto(`${address.replace('/sessions', '/manage/sessions')}/live`);
  await page.getByRole('button', { name: 'Start broadcast' }).click();
  await expect(page.getByText('You’re live')).toBeVisible();
  await page.getByRole('button', { name: 'Camera off' }).click();

  const guest = await openDevice();
  await guest.goto(address);
  await guest.getByRole('button', { name: 'Join live' }).click();
  const seen = guest.locator('video');
  await untilFilmed(seen, true);
  const turn = (source: string) => page.getByRole('button', { name: source }).click();
  await turn('Camera on');
  await untilFilmed(seen, false);
  await guest.getByRole('tab', { name: 'Live transcript' }).click();
  const transcript = guest.getByRole('tabpanel', { name: 'Live transcript' });
  await expect(transcript.getByText(/sample/).first()).toBeVisible();

  // The user must confirm before leaving a live broadcast.
  const goBack = () =>
    page.evaluate(() => dispatchEvent(new Event('vorlane:native-back', { cancelable: true })));
  expect(await goBack()).toBe(false);
  await expect(page.getByRole('dialog', { name: 'Leave the broadcast?' })).toBeVisible();
  await page.getByRole('button', { name: 'Cancel' }).click();

  // Each button names the current state, so these clicks turn the microphone off and the camera on. The video must not
  // depend on the microphone.
  await turn('Microphone on');
  await turn('Camera off');
  await untilFilmed(seen, true);

  page.on('dialog', (question) => question.accept());
  await page.reload();
  const muted = page.getByRole('button', { name: 'Microphone off' });
  await expect(muted).toBeVisible();
  await expect(page.getByRole('button', { name: 'Camera off' })).toBeVisible();
  await untilFilmed(seen, false);
});
