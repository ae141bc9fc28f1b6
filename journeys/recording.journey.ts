import { expect, test } from './support/service.ts';

test('one button records: what is said is written down at once, and saved with its sound', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const home = page.getByRole('main');
  await home.getByRole('button', { name: 'Start recording' }).click();
  await page.getByRole('button', { name: 'Continue to recording' }).click();
  await expect(home.getByText('This is a sample conversation.').first()).toBeVisible();

  const attachment = page.waitForResponse(/\/moments\/\d+\/sources$/);
  await home.getByRole('button', { name: 'Stop recording' }).click();
  expect((await attachment).ok()).toBe(true);
  await expect(home.getByRole('button', { name: 'Start recording' })).toBeVisible();
  await expect(page.getByText(/^Recording · \d\d:\d\d$/).first()).toBeVisible();
});
