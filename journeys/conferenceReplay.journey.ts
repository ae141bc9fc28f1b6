/*
 * Plays a past session as a guest and measures the result by the position of the media element,
 * not by what the player displays. The tests share openTalk, which goes from the conference page
 * to the session, and secondsPlayed, which they poll because loading and seeking take time. Two
 * tests script a failing answer of the service: one before the session opens, the other while its
 * video is playing.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/service.ts';

/**
 * The same selector serves the video and the sound that replaces it. A locator must match exactly
 * one element to be evaluated, so this fails if both players are on the page at once.
 */
const secondsPlayed = (page: Page) =>
  page.locator('video, audio').evaluate((media: HTMLMediaElement) => media.currentTime);

async function openTalk(page: Page) {
  await page.goto('/meetings/sharing-streets');
  await page.getByRole('link', { name: 'Forty-two tools and no lock' }).first().click();
  await expect(page.getByRole('heading', { name: 'Forty-two tools and no lock' })).toBeVisible();
}

test('a guest can read the transcript of a past session, play its video and ask the assistant', async ({
  page,
}) => {
  await openTalk(page);
  await page.getByRole('tab', { name: 'Transcript' }).click();
  const words = page.getByRole('tabpanel', { name: 'Transcript' });
  await words.getByText('Begin with one thing that you own twice').click();
  await expect(page.getByText('Part 2 of 2')).toBeVisible();
  // A position above 20 soon after the click shows that the player jumped to the clicked line.
  // Playback from the start would pass through 1, 2 and 3 first.
  await expect.poll(() => secondsPlayed(page)).toBeGreaterThan(20);

  await page.getByRole('button', { name: 'Assistant' }).click();
  await page.getByRole('textbox', { name: 'Ask about this session' }).fill('Who owns a lock?');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('article').last()).toContainText('she owns no lock');
  // After the reload, the question can only come from a stored conversation. It is the first
  // article and the answer is the last.
  await page.reload();
  await page.getByRole('button', { name: 'Assistant' }).click();
  await expect(page.getByRole('article').first()).toContainText('Who owns a lock?');
});

test("if the video can't be loaded, a guest can play the sound, and return to the video later", async ({
  page,
  service,
}) => {
  // The failure must be set up before the session opens, or the page could already have been given
  // access to the video.
  await service.script('GET */replay-access', { status: 500 });
  await openTalk(page);
  await page.getByRole('button', { name: 'Play audio' }).click();
  await page.getByRole('button', { name: 'Play the recording' }).click();
  await expect.poll(() => secondsPlayed(page)).toBeGreaterThan(1);
  await page.getByRole('button', { name: 'Back to the video' }).click();
  await expect(page.getByText('Part 1 of 2')).toBeVisible();
});

test('a session that is unpublished for a moment stops playing, and keeps its position', async ({
  page,
  service,
}) => {
  await openTalk(page);
  await page.getByRole('tab', { name: 'Transcript' }).click();
  const line = page.getByText('Begin with one thing that you own twice');
  await line.click();
  await expect.poll(() => secondsPlayed(page)).toBeGreaterThan(20);

  // Dispatches the focus event that a browser sends when a reader returns to the window. The page
  // responds by asking for the session again, so the test needs no reload, which would lose the
  // position.
  const lookAgain = () => page.evaluate(() => window.dispatchEvent(new Event('focus')));
  const sessionId = new URL(page.url()).pathname.split('/').at(-1);
  const session = `GET /conferences/sharing-streets/sessions/${sessionId}`;
  await service.script(session, { status: 404 });
  await lookAgain();
  await expect(page.getByText('This event doesn’t exist')).toBeVisible();
  await expect(line).toBeHidden();
  await expect(page).not.toHaveTitle(/Forty-two tools/);
  // The video element must remain in the page while the message is shown. Hiding it isn't enough,
  // because its sound would go on.
  expect(await page.locator('video').evaluate((video: HTMLVideoElement) => video.paused)).toBe(
    true,
  );
  // Nothing is reset before this second look, so the scripted 404 must have been used up by the
  // first one.
  await lookAgain();
  await expect(line).toBeVisible();
  // The position is 0 until the video has loaded again.
  await expect.poll(() => secondsPlayed(page)).toBeGreaterThan(0);
  // Read once, without polling. A video that had started again at 0 would be at about 1 here and
  // fail, while a poll might wait until it had played past 20.
  expect(await secondsPlayed(page)).toBeGreaterThan(20);
});
