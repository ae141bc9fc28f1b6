/*
 * Takes one video file through import, playback and export in a single session. Waits for the file
 * chooser and the download are started before the clicks that cause them, as the events could
 * otherwise be missed.
 */
import { readFile } from 'node:fs/promises';
import { expect, test } from './support/service.ts';

test('a user can import a video, play its sound and export its transcript as a PDF', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Import recording' }).click();
  await (await chooser).setFiles('service/upload/files/browser.webm');
  // Holding this request keeps the import unfinished while the test asks whether the page may be
  // left.
  await service.hold('POST /moments');
  await page.getByRole('button', { name: 'Start import' }).click();
  // dispatchEvent returns false when a listener prevents the default, so the negation gives true
  // while the page objects to being closed.
  const isAskedToStay = () =>
    page.evaluate(() => !window.dispatchEvent(new Event('beforeunload', { cancelable: true })));
  await expect.poll(isAskedToStay).toBe(true);
  await service.release();
  await page
    .getByRole('link', { name: /browser\.webm/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'Play the recording' }).click();
  await expect
    .poll(() => page.locator('audio').evaluate((audio: HTMLAudioElement) => audio.currentTime))
    .toBeGreaterThan(0);

  await page.getByText('Transcript', { exact: true }).click();
  await expect(page.getByText('This is a sample conversation.').last()).toBeVisible();
  const download = page.waitForEvent('download', { timeout: 90_000 });
  await page.getByRole('button', { name: 'Export' }).click();
  await page.getByRole('menuitem', { name: 'PDF file' }).click();
  const file = await download;
  expect(file.suggestedFilename()).toBe('browser – Transcript.pdf');
  expect((await readFile(await file.path())).subarray(0, 5).toString()).toBe('%PDF-');
});
