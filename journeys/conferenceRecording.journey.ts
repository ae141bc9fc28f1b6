import type { Page } from '@playwright/test';
import { expectWhole, hearNewest, RecordingUser, untilAllSent } from './support/recordingUser.ts';
import { type JourneyService, patientExpect as expect, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';

test.use(toneMicrophone);
// The pictures of one broadcast keep several processors busy.
test.describe.configure({ timeout: 480_000, lock: 'broadcast' });

/** The sound of a programme is mixed several times, and a busy machine tears holes of some tenths into what it mixes. */
const leastTenths = 5;

/** Where guests find a talk of the sample conference that nobody has broadcast yet. */
async function addressOf(service: JourneyService, talk: string): Promise<string> {
  const answer = await fetch(`${service.address}/api/v1/conferences/harbour-day/sessions`);
  const { sessions } = (await answer.json()) as {
    sessions: { sessions: { sessionId: string; title: string }[] };
  };
  const { sessionId } = sessions.sessions.find(({ title }) => title === talk)!;
  return `/sessions/${sessionId}`;
}

/** Publishes a session that is planned for now, and returns where guests find it. */
async function publishTalk(service: JourneyService, title: string): Promise<string> {
  const answer = await fetch(`${service.address}/api/v1/conferences/harbour-day`);
  const { conference } = (await answer.json()) as { conference: { conferenceId: string } };
  const { accessToken } = await service.newSession();
  const sessions = `/organizer/conferences/${conference.conferenceId}/sessions`;
  const session = { title, startsAt: new Date().toISOString() };
  const { sessionId, etag } = await service.post(sessions, { session }, accessToken);
  const publication = { expectedEtag: etag, published: true };
  await service.post(`${sessions}/${sessionId}:publish`, publication, accessToken);
  return `/sessions/${sessionId}`;
}

/** How long the recording is, in seconds. */
async function lengthIn(console: Page): Promise<number> {
  const [minutes, seconds] = (await console.getByRole('timer').textContent())!.split(':');
  return Number(minutes) * 60 + Number(seconds);
}

/** Whoever broadcasts is asked first. */
async function leaveBack(console: Page): Promise<void> {
  await console.goBack();
  await console.getByRole('dialog').getByRole('button', { name: 'Leave' }).click();
}

const reach = (console: Page, seconds: number) =>
  expect.poll(() => lengthIn(console)).toBeGreaterThanOrEqual(seconds);

test('guests read what an organizer says, and nothing is lost while the organizer looks elsewhere', async ({
  openDevice,
  page,
  service,
}) => {
  const talk = 'Build a tide gauge in an hour';
  const session = await addressOf(service, talk);
  const meeting = `${service.address}/meetings/harbour-day`;
  await service.signIn(page);
  await page.goto(`${meeting}/manage`);
  const row = page.getByRole('listitem').filter({ hasText: talk });
  await row.getByRole('button', { name: 'Go live' }).click();
  await page.getByRole('button', { name: 'Start broadcast' }).click();
  await reach(page, 2);

  const guest = await openDevice();
  await guest.goto(`${meeting}${session}?tab=transcript`);
  const words = guest.getByRole('tabpanel', { name: 'Live transcript' });
  // The samples begin anew in a long recording.
  const sample = words.getByText('This is a sample conversation.').first();
  await expect(sample).toBeVisible();

  // On another device of the organizer, where nobody records.
  const other = await openDevice();
  await service.signIn(other);
  await other.goto(page.url());
  await other.getByRole('button', { name: 'Follow the transcript' }).click();
  // The summary may say it, too.
  const followed = other.getByRole('region', { name: 'Live transcript' });
  await expect(followed.getByText('This is a sample conversation.').first()).toBeVisible();

  await leaveBack(page);
  await expect(row.getByRole('link', { name: 'Continue the broadcast' })).toBeVisible();
  await page.goForward();
  await expect(page.getByRole('button', { name: 'Pause' })).toBeEnabled();
  const before = await lengthIn(page);
  await reach(page, before + 4);

  page.on('dialog', (question) => question.accept());
  await page.reload();
  await expect(page.getByRole('button', { name: 'Pause' })).toBeEnabled();
  await reach(page, before + 10);
  const later = words.getByText('Who brings the projector?').first();
  await expect(later).toBeVisible();

  const seconds = await lengthIn(page);
  await page.getByRole('button', { name: 'End broadcast' }).click();
  // It goes away by itself.
  await expect(page.getByText('Recording saved')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Go live again' })).toBeVisible();
  // The talk is still to come, so this was a rehearsal.
  await expect(page.getByText(/^Your audience doesn’t get this broadcast/)).toBeVisible();
  await expect(guest.getByText('The broadcast hasn’t started yet')).toBeVisible();
  // The next page sends what the first one has recorded, while the live sound stands in for it.
  await untilAllSent(page);
  expectWhole(await hearNewest(page, service), { seconds, takes: 3, leastTenths });
});

test('an organizer who takes a broadcast to another device loses nothing of it on the first', async ({
  openDevice,
  page,
  service,
}) => {
  const session = await publishTalk(service, 'Ropes');
  const address = `${service.address}/meetings/harbour-day`;
  const console = `${address}/manage${session}/live`;
  const isLive = { name: 'Camera off' };
  await service.signIn(page);
  await page.goto(console);
  await page.getByRole('button', { name: 'Start broadcast' }).click();
  await expect(page.getByRole('button', isLive)).toBeVisible();
  await reach(page, 4);
  const guest = await openDevice();
  await guest.goto(`${address}${session}?tab=transcript`);
  await guest.getByRole('button', { name: 'Join live' }).click();
  await expect(guest.locator('video')).toBeVisible();

  const other = await openDevice();
  await service.signIn(other);
  await other.goto(console);
  const takeOver = { name: 'Take over' };
  const goOn = other.getByRole('button', takeOver);
  const question = other.getByRole('dialog', { name: 'Broadcast from this device?' });
  await goOn.click();
  await question.getByRole('button', { name: 'Cancel' }).click();
  await goOn.click();
  await question.getByRole('button', takeOver).click();
  await expect(other.getByRole('button', isLive)).toBeVisible();
  await expect(guest.getByText('Broadcast 2')).toBeVisible();
  await expect(guest.locator('video')).toBeVisible();

  await expect(page.getByText(/^Another device is now broadcasting this session/)).toBeVisible();
  await expect(page.getByRole('button', isLive)).toBeHidden();
  await reach(page, (await lengthIn(page)) + 2);
  const seconds = await lengthIn(page);
  await page.getByRole('button', { name: 'Stop recording' }).click();
  await expect(page.getByText('Recording saved')).toBeVisible();
  await expect(other.getByRole('button', isLive)).toBeVisible();
  // Their pictures keep the machine busy.
  for (const device of [other, guest]) await device.context().close();
  expectWhole(await hearNewest(page, service, { newer: 1 }), { seconds, leastTenths });
});

test('a broadcast whose console was closed gets its minutes when it is ended from the programme', async ({
  page,
  service,
}) => {
  const talk = 'Ropes';
  const programme = `${service.address}/meetings/harbour-day/manage`;
  await service.signIn(page);
  await page.goto(`${programme}${await publishTalk(service, talk)}/live`);
  await page.getByRole('button', { name: 'Start broadcast' }).click();
  await reach(page, 10);
  page.on('dialog', (question) => question.accept());
  await page.goto(programme);
  const rowOf = (session: string) => page.getByRole('listitem').filter({ hasText: session });
  // Meanwhile this window records another one.
  await rowOf('Knots that hold').getByRole('button', { name: 'Go live' }).click();
  await page.getByRole('button', { name: 'Start broadcast' }).click();
  await reach(page, 2);
  await leaveBack(page);
  const row = rowOf(talk);
  const end = { name: 'End broadcast' };
  await row.getByRole('button', end).click();
  await page.getByRole('dialog').getByRole('button', end).click();
  await expect(row.getByText('Minutes', { exact: true })).toBeVisible();
});

test('an organizer records a session from the recording home, and shows guests the way to it', async ({
  openDevice,
  page,
  service,
}) => {
  const session = await addressOf(service, 'Knots that hold, and knots that let go');
  const address = `${service.address}/meetings/harbour-day${session}`;
  await service.signIn(page);
  await page.goto(`/?conference=harbour-day&session=${session.split('/').at(-1)}`);
  await expect(page.getByRole('tab', { name: 'An event session', selected: true })).toBeVisible();
  const recorder = new RecordingUser(page);
  await recorder.start();
  await recorder.reach(2);
  await page.getByRole('button', { name: 'Start broadcast' }).click();
  await expect(page.getByText('You’re live')).toBeVisible();

  await page.getByRole('button', { name: 'Audience QR code' }).click();
  await expect(page.getByRole('textbox', { name: 'Audience link' })).toHaveValue(address);
  await page.keyboard.press('Escape');
  const guest = await openDevice();
  await guest.goto(`${address}?tab=transcript`);
  const words = guest.getByRole('region', { name: 'Live transcript' });
  // Its sentences come again after a while.
  await expect(words.getByText('This is a sample conversation.').first()).toBeVisible();

  const seconds = await recorder.length();
  await recorder.stop();
  await expect(guest.getByText('Minutes', { exact: true })).toBeVisible();
  expectWhole(await hearNewest(page, service), { seconds, leastTenths });
});
