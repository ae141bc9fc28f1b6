import type { Page } from '@playwright/test';
import { expect, test } from './support/service.ts';

const secondsPlayed = (page: Page) =>
  page.locator('video, audio').evaluate((media: HTMLMediaElement) => media.currentTime);

async function openTalk(page: Page) {
  await page.goto('/meetings/sharing-streets');
  await page.getByRole('link', { name: 'Forty-two tools and no lock' }).first().click();
  await expect(page.getByRole('heading', { name: 'Forty-two tools and no lock' })).toBeVisible();
}

test('a guest goes from the minutes to the words, to the picture and to the assistant', async ({
  page,
}) => {
  await openTalk(page);
  await page.getByRole('tab', { name: 'Transcript' }).click();
  const words = page.getByRole('tabpanel', { name: 'Transcript' });
  await words.getByText('Begin with one thing that you own twice').click();
  await expect(page.getByText('Part 2 of 2')).toBeVisible();
  await expect.poll(() => secondsPlayed(page)).toBeGreaterThan(20);

  await page.getByRole('button', { name: 'Assistant' }).click();
  await page.getByRole('textbox', { name: 'Ask about this session' }).fill('Who owns a lock?');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('article').last()).toContainText('she owns no lock');
  await page.reload();
  await page.getByRole('button', { name: 'Assistant' }).click();
  await expect(page.getByRole('article').first()).toContainText('Who owns a lock?');
});

test('who cannot be shown the video hears the talk, and comes back to the video', async ({
  page,
  service,
}) => {
  await service.script('GET */replay-access', { status: 500 });
  await openTalk(page);
  await page.getByRole('button', { name: 'Play audio' }).click();
  await page.getByRole('button', { name: 'Play the recording' }).click();
  await expect.poll(() => secondsPlayed(page)).toBeGreaterThan(1);
  await page.getByRole('button', { name: 'Back to the video' }).click();
  await expect(page.getByText('Part 1 of 2')).toBeVisible();
});
