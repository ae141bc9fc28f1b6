import type { Browser, Page } from '@playwright/test';
import type { BenchService } from './withService.ts';

/** Opens the record page, signed in with the sample account. */
export async function openPage(
  browser: Pick<Browser, 'newContext'>,
  service: BenchService,
  inPage: () => void = () => {},
): Promise<Page> {
  const { address } = service;
  const { refreshToken } = await service.newSession();
  const context = await browser.newContext({ locale: 'en-US' });
  await context.addInitScript(inPage);
  const page = await context.newPage();
  await page.goto(`${address}/api/v1/auth/config`);
  await page.evaluate(
    (token) => localStorage.setItem('vorlane.refresh_token', token),
    refreshToken,
  );
  await page.goto(address);
  return page;
}

/**
 * Cancels the dialog that asks for the speakers' names, whenever a finished recording opens it. Watching for the dialog
 * takes processor time of the page.
 */
export async function leaveSpeakersUnnamed(page: Page): Promise<void> {
  const question = page.getByRole('dialog', { name: 'Who spoke?' });
  await page.addLocatorHandler(question, () =>
    question.getByRole('button', { name: 'Cancel' }).click(),
  );
}

/** Opens the record page, and makes a short recording to get past the guide that is shown before the first one. */
export async function openRecordingPage(...about: Parameters<typeof openPage>): Promise<Page> {
  const page = await openPage(...about);
  await leaveSpeakersUnnamed(page);
  await startButton(page).click();
  await page.getByRole('button', { name: 'Continue to recording' }).click();
  await stopRecording(page);
  return page;
}

export const startButton = (page: Page) =>
  page.getByRole('main').getByRole('button', { name: 'Start recording' });
const stopButton = (page: Page) =>
  page.getByRole('main').getByRole('button', { name: 'Stop recording' });

export async function startRecording(page: Page): Promise<void> {
  await startButton(page).click();
  await stopButton(page).waitFor();
}

/** Stops the recording, and waits until it is saved. */
export async function stopRecording(page: Page): Promise<void> {
  const attachment = page.waitForResponse(/\/moments\/\d+\/sources$/);
  await stopButton(page).click();
  await attachment;
  await startButton(page).waitFor();
}
