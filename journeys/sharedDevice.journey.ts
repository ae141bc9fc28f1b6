/*
 * Signs out in one of two windows while both are offline, and checks that a draft written in the
 * other is gone. The window that signs out must have fetched its code ahead, because it can't load
 * any more once the network is off.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';
import { untilFetchedAhead } from './support/untilFetchedAhead.ts';

const settings = (page: Page) => page.getByRole('button', { name: /^Personal settings/ });

async function signOut(page: Page) {
  await settings(page).click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click();
}

test('signing out without a network deletes the drafts of all windows', async ({
  page,
  context,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/chat');
  await page.getByRole('textbox').last().fill('What does the offer say?');
  // Reads both storages, so the check doesn't depend on where the draft is kept.
  const stored = () => page.evaluate(() => JSON.stringify([localStorage, sessionStorage]));
  // The draft must be stored before the sign-out, or its absence at the end would prove nothing.
  await expect.poll(stored).toContain('offer');

  const other = await context.newPage();
  await other.goto('/settings/about');
  await expect(settings(other)).toBeVisible();
  await untilFetchedAhead(other);
  await context.setOffline(true);
  await signOut(other);
  // Neither window can reload until the network is back.
  for (const window of [page, other])
    await expect(window.getByText(/^You’re signed out\./)).toBeVisible();
  await context.setOffline(false);
  for (const window of [page, other])
    await expect(new SignInPage(window, service).button('signIn')).toBeVisible();
  expect(await stored()).not.toContain('offer');
});
