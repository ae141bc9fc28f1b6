import type { Page } from '@playwright/test';
import {
  expectWhole,
  secondsOfNewest,
  RecordingUser,
  untilAllSent,
} from './support/recordingUser.ts';
import { type JourneyService, patientExpect as expect, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';

test.use(toneMicrophone);
// Encoding the video of one broadcast keeps several processors busy. So these tests take long, and only one runs at a
// time.
test.describe.configure({ timeout: 480_000, lock: 'broadcast' });

/**
 * How many tenths of each second must be present. A broadcast is mixed several times, and on a busy machine each mixer
 * may lose some tenths.
 */
const leastTenths = 5;

/** Returns the path of a talk in the sample conference, relative to the conference's page. */
async function addressOf(service: JourneyService, talk: string): Promise<string> {
  const answer = await fetch(`${service.address}/api/v1/conferences/harbour-day/sessions`);
  const { sessions } = (await answer.json()) as {
    sessions: { sessions: { sessionId: string; title: string }[] };
  };
  const { sessionId } = sessions.sessions.find(({ title }) => title === talk)!;
  return `/sessions/${sessionId}`;
}

/** Publishes a session that begins now, and returns its path, relative to the conference's page. */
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

/** Returns the length of the recording in seconds. */
async function lengthIn(console: Page): Promise<number> {
  const [minutes, seconds] = (await console.getByRole('timer').textContent())!.split(':');
  return Number(minutes) * 60 + Number(seconds);
}

/** Goes back, and confirms the dialog that appears during a broadcast. */
async function leaveConsole(console: Page): Promise<void> {
  await console.goBack();
  await console.getByRole('dialog').getByRole('button', { name: 'Leave' }).click();
}

const reach = (console: Page, seconds: number) =>
  expect.poll(() => lengthIn(console)).toBeGreaterThanOrEqual(seconds);

test('guests can read the words of an organizer, whose recording is complete even after leaving and reloading the console', async ({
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
  // The sample text repeats in a long recording, so there may be several matches.
  const sample = words.getByText('This is a sample conversation.').first();
  await expect(sample).toBeVisible();

  // The organizer can also follow the transcript on another device, which doesn't record.
  const other = await openDevice();
  await service.signIn(other);
  await other.goto(page.url());
  await other.getByRole('button', { name: 'Follow the transcript' }).click();
  // The summary may contain the same text, so search only in the transcript.
  const followed = other.getByRole('region', { name: 'Live transcript' });
  await expect(followed.getByText('This is a sample conversation.').first()).toBeVisible();

  await leaveConsole(page);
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
  // This toast disappears after a few seconds, so check it first.
  await expect(page.getByText('Recording saved')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Go live again' })).toBeVisible();
  // The broadcast took place before the planned start of the talk, so it counts as a rehearsal.
  await expect(page.getByText(/^Your audience doesn’t get this broadcast/)).toBeVisible();
  await expect(guest.getByText('The broadcast hasn’t started yet')).toBeVisible();
  // The reloaded page uploads the sound that was recorded before the reload. Until the upload ends, the service plays
  // the live audio instead.
  await untilAllSent(page);
  expectWhole(await secondsOfNewest(page, service), { seconds, takes: 3, leastTenths });
});

test('when a broadcast moves to another device, the recording on the first device ends and is complete', async ({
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
  // This toast disappears after a few seconds, so check it first.
  await expect(page.getByText('Recording saved')).toBeVisible();
  const seconds = await lengthIn(page);
  await expect(other.getByRole('button', isLive)).toBeVisible();
  await expect(guest.getByText('Broadcast 2')).toBeVisible();
  await expect(guest.locator('video')).toBeVisible();
  const transcript = { name: 'Live transcript', selected: true };
  await expect(guest.getByRole('tab', transcript)).toBeVisible();
  // Playing video keeps the machine busy, so close these pages.
  for (const device of [other, guest]) await device.context().close();
  expectWhole(await secondsOfNewest(page, service, { newer: 1 }), { seconds, leastTenths });
});

test('a broadcast whose console was closed gets its minutes when the organizer ends it from the programme', async ({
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
  // Record another session in this window. The organizer must be able to end the first broadcast in spite of it.
  await rowOf('Knots that hold').getByRole('button', { name: 'Go live' }).click();
  await page.getByRole('button', { name: 'Start broadcast' }).click();
  await reach(page, 2);
  await leaveConsole(page);
  const row = rowOf(talk);
  const end = { name: 'End broadcast' };
  await row.getByRole('button', end).click();
  await page.getByRole('dialog').getByRole('button', end).click();
  await expect(row.getByText('Minutes', { exact: true })).toBeVisible();
});

test('an organizer can record a session from the record page, and show its QR code to the audience', async ({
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
  // The sample text repeats after a while, so there may be several matches.
  await expect(words.getByText('This is a sample conversation.').first()).toBeVisible();

  const seconds = await recorder.length();
  await recorder.stop();
  await expect(guest.getByText('Minutes', { exact: true })).toBeVisible();
  expectWhole(await secondsOfNewest(page, service), { seconds, leastTenths });
});
