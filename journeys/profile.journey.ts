/*
 * Checks the profile page from two sides: a user with recordings, who goes from the activity chart
 * to a day and on to one recording, and a new user who has no portrait yet. The selected tab is
 * part of the address, which is why it can survive a reload.
 */
import { expect, test } from './support/service.ts';

test('a day in the activity chart links to its recordings, and the selected tab survives a reload', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.getByRole('link', { name: 'Profile' }).click();
  const days = page.getByRole('group', { name: /^Activity on each day/ });
  await days
    .getByRole('button', { name: /min recorded$/ })
    .last()
    .click();
  const day = page.getByRole('dialog');
  const entry = day.getByRole('link', { name: /\d min$/ }).first();
  // innerText keeps the line breaks of the rendered link, so the first line is the title without
  // the duration below it.
  const title = (await entry.innerText()).split('\n')[0]!;
  await entry.click();
  await expect(page).toHaveURL(/\/timeline\?id=\d+$/);
  await expect(page.getByRole('heading', { name: title })).toBeVisible();

  await page.goBack();
  await page.getByRole('tab', { name: 'Goals and to-dos' }).click();
  await expect(page).toHaveURL(/tab=actions/);
  await page.reload();
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Goals and to-dos');
});

test('a user without a portrait is led to the questions that create one', async ({
  page,
  service,
}) => {
  const session = await service.newSession('new@example.com');
  // A new account has to get past onboarding before the profile can be opened directly.
  await service.completeOnboarding(session);
  await service.open(page, session);
  await page.goto('/profile?tab=people');
  await page.getByRole('button', { name: 'Share my portrait' }).click();
  await page.getByRole('button', { name: 'Begin' }).click();
  // Beginning the questions must also lead from the “people” tab to “Activity”.
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Activity');
  await page.getByRole('button', { name: 'Later' }).click();
  await expect(page.getByRole('button', { name: 'Meet my persona' })).toBeVisible();
});
