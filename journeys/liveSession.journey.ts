/*
 * Records a sample conversation and works with its transcript and summary while the recording
 * continues. The transcript has to contain text first, since the speaker buttons and the sources
 * of the summary refer to it. Stopping comes last, so that all earlier checks apply to a live
 * session.
 */
import { record } from './support/recordingUser.ts';
import { expect, test } from './support/service.ts';

test('a user can read the live transcript, name a speaker, and open the source of a summary', async ({
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service);
  const transcript = page.getByRole('region', { name: 'Live transcript' });
  const summary = page.getByRole('region', { name: 'Live summary' });
  await expect(transcript).toContainText('This is a sample conversation.');

  await transcript
    .getByRole('button', { name: /Correct the speaker/ })
    .first()
    .click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('textbox', { name: 'Name' }).fill('Agnes');
  await dialog.getByRole('tab', { name: 'Someone else' }).click();
  await dialog.getByRole('button', { name: 'Confirm' }).click();
  await expect(dialog).toBeHidden();
  await expect(transcript.getByRole('button', { name: /Agnes/ }).first()).toBeVisible();

  // A small screen shows one pane at a time. Opening the source must switch to the transcript.
  await page.setViewportSize({ width: 800, height: 700 });
  await page.getByRole('tab', { name: 'Live summary' }).click();
  // The transcript must be hidden before the source is opened. Otherwise its later appearance
  // would not show that the pane was switched.
  await expect(transcript).toBeHidden();
  await summary
    .getByRole('button', { name: /^Sources/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'Show in the transcript' }).click();
  // The class marks the line that was jumped to, so this checks the target and not just the pane.
  await expect(transcript.locator('.vl-seg-flash')).toContainText('This is a sample conversation.');
  await recorder.stop();
});
