import type { Page } from '@playwright/test';
import { expect, type JourneyService, test } from './support/service.ts';

const talk = 'What the tide tells the harbour';
const firstWords = 'Welcome, everybody';
const lastWords = 'The minutes will be here before you have found your coat.';

/** Returns the path of the sample talk. The talk begins when its page is first opened. */
async function addressOfTalk(service: JourneyService): Promise<string> {
  const answer = await fetch(`${service.address}/api/v1/conferences/harbour-day/sessions`);
  const { sessions } = (await answer.json()) as {
    sessions: { sessions: { sessionId: string; title: string }[] };
  };
  const { sessionId } = sessions.sessions.find(({ title }) => title === talk)!;
  return `/meetings/harbour-day/sessions/${sessionId}`;
}

/**
 * Waits for the last words of the live transcript, and returns the ids of its lines. Soon after the last words, the
 * page replaces the live transcript with another tab.
 */
const linesToTheEnd = (page: Page) =>
  page.getByRole('tabpanel', { name: 'Live transcript' }).evaluate(async (panel, words) => {
    for (;;) {
      const lines = [...panel.querySelectorAll('[data-segment-id]')];
      if (lines.at(-1)?.textContent?.includes(words))
        return lines.map((line) => line.getAttribute('data-segment-id')!);
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  }, lastWords);

const secondsPlayed = (page: Page) =>
  page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime);

test('guests on a laptop and on a phone can follow a talk from its first words to its minutes', async ({
  page,
  service,
  openDevice,
}) => {
  // The sample talk lasts 200 seconds.
  test.setTimeout(400_000);
  const address = await addressOfTalk(service);
  await page.goto(address);
  await expect(page.getByRole('heading', { name: talk, level: 1 })).toBeVisible();
  await page.getByRole('tab', { name: 'Live transcript' }).click();
  await expect(page.getByText(firstWords).first()).toBeVisible();
  await page.getByRole('button', { name: 'Join live' }).click();
  await expect.poll(() => secondsPlayed(page)).toBeGreaterThan(1);

  const reader = await openDevice({ viewport: { width: 390, height: 844 }, hasTouch: true });
  await reader.goto(`${service.address}${address}?tab=transcript`);
  const panel = reader.getByRole('tabpanel', { name: 'Live transcript' });
  await panel.getByRole('combobox', { name: 'Language shown' }).selectOption('Español');
  await expect(panel.locator('[data-segment-id] [lang="es"]').first()).toBeVisible();

  await service.cut();
  const lines = await linesToTheEnd(page);
  const inOrder = lines.map((_, index) => lines[0]!.replace(/\d+$/, String(index + 1)));
  expect(lines).toEqual(inOrder);
  await page.getByRole('button', { name: 'Export' }).click();

  for (const guest of [page, reader]) {
    await expect(guest.getByRole('tab', { name: 'Summary', selected: true })).toBeVisible();
    await expect(guest.locator('[data-summary-kind]').first()).toBeVisible({ timeout: 60_000 });
  }
  // The language that a guest has chosen for the transcript also applies to the summary.
  const language = reader.getByRole('tabpanel', { name: 'Summary' }).getByRole('combobox');
  await expect(language).toHaveValue('es');
  // A dialog that a guest has opened stays open when the talk ends.
  await expect(page.getByRole('dialog', { name: 'Export' })).toBeVisible();
  await page.keyboard.press('Escape');
  await page.getByRole('tab', { name: 'Transcript' }).click();
  const transcript = page.getByRole('tabpanel', { name: 'Transcript' });
  await expect(transcript.locator('[data-segment-id]')).toHaveCount(lines.length);
});
