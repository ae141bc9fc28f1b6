/*
 * Drives a recording from its start to a saved moment while something interferes: a new
 * deployment, a change of page, or a deletion on a second device. The recorder's own length paces
 * most of the steps, and a visible notice or link then shows that the save went through. Where the
 * sound itself matters, secondsOfNewest reads the stored recording and expectWhole compares it
 * with the expected seconds and takes.
 */
import { deploy } from './support/deploy.ts';
import {
  expectWhole,
  secondsOfNewest,
  untilAllSent,
  record,
  RecordingUser,
  recordedTitle,
} from './support/recordingUser.ts';
import { expect, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';
import { untilFetchedAhead } from './support/untilFetchedAhead.ts';

test.use(toneMicrophone);

test('after an update, opening another page waits until the recording is saved', async ({
  page,
  service,
}) => {
  const recorder = await record(page, service, 4);
  await untilFetchedAhead(page);
  await deploy(page);
  // The click doesn't open the profile yet. The page shows a message instead, and goBack returns
  // to the recorder, whose stop button the next step needs.
  await page.getByRole('link', { name: 'Profile' }).click();
  await expect(page.getByText('This page opens when your recording is saved.')).toBeVisible();
  await page.goBack();
  await recorder.stop();
  // The page loads anew only now, after the stop, so the notice below has to survive that load.
  await page.waitForEvent('domcontentloaded');
  await expect(page.getByRole('main').getByText('Recording saved')).toBeVisible();
});

test('a recording is transcribed while it runs, and every second of it can be played', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const home = page.getByRole('main');
  const recorder = new RecordingUser(page);
  await recorder.start();
  const written = home.getByText('This is a sample conversation.').first();
  await expect(written).toBeVisible({ timeout: 30_000 });
  await recorder.reach(4);

  // The pause splits the sound into two takes, hence takes: 2 below. The recorder reaches 8
  // seconds, and 7 are expected.
  await recorder.pause();
  await recorder.resume();
  await recorder.reach(8);

  await recorder.stop();
  await expect(recorder.startButton).toBeVisible();
  await expect(page.getByText(recordedTitle).first()).toBeVisible();
  expectWhole(await secondsOfNewest(page, service), { seconds: 7, takes: 2 });

  await expect(home.getByText('Recording saved')).toBeVisible();
  await home.getByRole('button', { name: 'View', exact: true }).click();
  await expect(page).toHaveURL(/\/moments\/\d+$/);
  await page.goBack();
  await expect(recorder.startButton).toBeVisible();
  await expect(home.getByText('Recording saved')).toBeHidden();
});

test('a recording can be stopped from another page, which then offers to open it', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const recorder = new RecordingUser(page);
  await recorder.start();
  await recorder.reach(2);
  await page.getByRole('link', { name: 'All recordings' }).click();
  await page.getByRole('button', { name: 'Stop recording' }).click();
  await expect(page.getByText('Recording saved')).toBeVisible({ timeout: 90_000 });
  await page.getByRole('button', { name: 'View', exact: true }).click();
  await expect(page).toHaveURL(/\/moments\/\d+$/);
});

test('a running recording that is deleted on another device can be saved as a new one, without missing sound', async ({
  openDevice,
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service);
  await recorder.untilTranscribed();
  const other = await openDevice();
  await service.signIn(other);
  await other.getByRole('button', { name: /^Delete “Recording/ }).click();
  // Start waiting before the click, or a fast response could be missed.
  const deletion = other.waitForResponse((answer) => answer.request().method() === 'DELETE');
  await other.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(other.getByRole('link', { name: /^Recording/ })).toBeHidden();
  // Wait for the response, because closing the page earlier would cancel the request.
  await deletion;
  await other.context().close();

  // At least eight seconds are recorded after the deletion, so the new recording must contain
  // sound from both before and after it.
  await recorder.reach((await recorder.length()) + 8);
  const seconds = await recorder.length();
  // Press only the button, because the question about saving as new has to be answered before the
  // recording can be saved.
  await recorder.stopButton.click();
  await page.getByRole('button', { name: 'Save as new' }).click();
  await expect(page.getByRole('link', { name: recordedTitle })).toBeVisible();
  await untilAllSent(page);
  expectWhole(await secondsOfNewest(page, service), { seconds });
});
