import type { Browser, Page } from '@playwright/test';
import type { BenchService } from './withService.ts';

/** Opens the recording home of the sample account. */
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

/** A finished recording asks for names, whatever its user is doing. Looking out for that costs the page time. */
export async function leaveSpeakersUnnamed(page: Page): Promise<void> {
  const question = page.getByRole('dialog', { name: 'Who spoke?' });
  await page.addLocatorHandler(question, () =>
    question.getByRole('button', { name: 'Cancel' }).click(),
  );
}

/** Opens the recording home, past the guide that comes before the first recording. */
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

/** Stops it, and waits until it is saved. */
export async function stopRecording(page: Page): Promise<void> {
  const attachment = page.waitForResponse(/\/moments\/\d+\/sources$/);
  await stopButton(page).click();
  await attachment;
  await startButton(page).waitFor();
}
