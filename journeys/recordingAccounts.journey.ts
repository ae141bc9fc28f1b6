import type { BrowserContext, Page } from '@playwright/test';
import {
  expectWhole,
  secondsOfNewest,
  untilAllSent,
  record,
  recordUntilFull,
  refuseSound,
  soundArrives,
  recordedTitle,
} from './support/recordingUser.ts';
import { expect, type JourneyService, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';
import { toneMicrophone } from './support/tones.ts';

test.use(toneMicrophone);

const stranger = 'new@example.com';

async function signOut(page: Page) {
  // A finished recording opens a dialog that asks for the speakers' names. The dialog closes the menu, so try again.
  await expect(async () => {
    await page.getByRole('button', { name: /^Personal settings/ }).click({ timeout: 5000 });
    await page.getByRole('menuitem', { name: 'Sign out' }).click({ timeout: 5000 });
  }).toPass();
  await page.getByRole('button', { name: 'Sign out' }).click();
}

async function signOutInOtherTab(context: BrowserContext, service: JourneyService) {
  const other = await context.newPage();
  await other.goto(service.address);
  await signOut(other);
  // The tab first checks whether a recording is running. If the tab were closed before that, nobody would be signed out.
  // Then it reloads as the sign-in page. Wait for this page, too, because Chromium may never close a tab that is
  // reloading.
  await expect(other.getByRole('tab', { name: 'Password' })).toBeVisible();
  await other.close();
}

test('a recording that was interrupted by signing out is saved when its user signs in again, and not for another user', async ({
  page,
  service,
}) => {
  test.slow();
  await service.completeOnboarding(await service.newSession(stranger));
  const recorder = await record(page, service);
  await recorder.untilTranscribed();
  await refuseSound(service);
  await recorder.reach(8);
  await signOut(page);

  await service.reset();
  const signInPage = new SignInPage(page, service);
  await signInPage.signIn(stranger);
  await expect(page.getByText('No recordings yet')).toBeVisible();
  await recorder.start();
  await recorder.reach(2);
  await recorder.stop();
  await expect(page.getByText(recordedTitle)).toHaveCount(1);
  expectWhole(await secondsOfNewest(page, service, { email: stranger }), { seconds: 1 });
  const uploads = (await service.requests()).filter(
    ({ call }) => call === 'POST /recording-uploads',
  );
  expect(uploads).toHaveLength(1);
  await signOut(page);

  const arrival = soundArrives(page);
  await signInPage.signIn();
  await arrival;
  expectWhole(await secondsOfNewest(page, service), { seconds: 5 });
});

test('a recording whose user was signed out in another tab is saved after the next sign-in', async ({
  context,
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service);
  await recorder.untilTranscribed();
  await recorder.reach(8);
  const seconds = await recorder.length();
  // On a busy machine, the sign-out in the other tab may take longer than the default timeout.
  const signInPage = page.waitForEvent('load', { timeout: 0 });
  await signOutInOtherTab(context, service);
  await signInPage;

  await new SignInPage(page, service).signIn();
  await expect(page.getByText(recordedTitle)).toHaveCount(1);
  await untilAllSent(page);
  await expect(page.getByRole('dialog', { name: 'Your recording was interrupted' })).toBeHidden();
  expectWhole(await secondsOfNewest(page, service), { seconds });
});

test('a recording continues after its session was ended on another device, and is saved after the next sign-in', async ({
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service);
  await recorder.untilTranscribed();
  for (const call of ['POST /auth/refresh', '* /re*', '* /moments*'])
    await service.script(call, { status: 401 }, 10_000);
  await service.cut();
  await recorder.reach((await recorder.length()) + 15);
  const seconds = await recorder.length();
  const signInPage = page.waitForEvent('load');
  await recorder.stopButton.click();
  await signInPage;
  await expect(page.getByText('Your session expired. Please sign in again.')).toBeVisible();

  await service.reset();
  await new SignInPage(page, service).signIn();
  await untilAllSent(page);
  expectWhole(await secondsOfNewest(page, service), { seconds });
});

test('a recording continues after another user has signed in in another window, and is saved for its own user', async ({
  page,
  service,
}) => {
  test.slow();
  const session = await service.newSession(stranger);
  await service.completeOnboarding(session);
  const recorder = await record(page, service);
  await recorder.untilTranscribed();
  await page.evaluate(
    (token) => localStorage.setItem('vorlane.refresh_token', token),
    session.refreshToken,
  );
  // The recording user's access token has expired.
  for (const call of ['* /re*', '* /moments*']) await service.script(call, { status: 401 }, 10_000);
  await service.cut();
  await recorder.reach((await recorder.length()) + 15);
  const seconds = await recorder.length();
  const startsAnew = page.waitForEvent('load');
  await recorder.stopButton.click();
  await startsAnew;
  await service.reset();
  await expect(page.getByRole('button', { name: /^Personal settings/ })).toHaveAccessibleName(
    /New/,
  );
  await expect(page.getByText('No recordings yet')).toBeVisible();

  await signOut(page);
  await new SignInPage(page, service).signIn();
  await untilAllSent(page);
  expectWhole(await secondsOfNewest(page, service), { seconds });
});

test('a recording is saved without missing sound even if the session ends while the disk is full', async ({
  context,
  page,
  service,
}) => {
  test.slow();
  const { seconds, makeRoom } = await recordUntilFull(page, service);
  await signOutInOtherTab(context, service);
  await expect(page).toHaveURL(/\/login$/);

  // Until the recording is uploaded, the moment plays the live audio instead.
  const arrival = soundArrives(page);
  // Sign in without reloading the page. Only its memory contains the sound that didn't fit on the disk.
  await new SignInPage(page, service).signIn();
  await makeRoom();
  await arrival;
  expectWhole(await secondsOfNewest(page, service), { seconds });
});
