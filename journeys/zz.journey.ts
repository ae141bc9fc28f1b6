/*
 * Follows sessions across several windows of one browser, and what happens when the service is
 * slow or its answer is lost. Windows of a context share local storage, while session storage
 * belongs to a single window, so the tests can tell apart what one window and what all of them
 * know. The last two tests also print requests, times or the stored entries for a person to read.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';

const stranger = 'new@example.com';
/**
 * The button's name goes on with the name of the user, so the tests read from it who is signed in.
 */
const settings = (page: Page) => page.getByRole('button', { name: /^Personal settings/ });

async function signOut(page: Page) {
  await settings(page).click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click();
}

test('two people stay signed in beside each other, each in their own windows', async ({
  page,
  context,
  service,
}) => {
  // The second person finishes onboarding beforehand, so that signing in later leads to the normal
  // pages.
  await service.completeOnboarding(await service.newSession(stranger));
  await service.signIn(page);
  const second = await context.newPage();
  await second.goto('/timeline');
  await expect(settings(second)).toHaveAccessibleName(/Sam/);

  // Somebody else signs in to stay, in a window that was theirs before.
  const others = await context.newPage();
  await others.goto('/privacy');
  // Session storage belongs to an origin, so a page of the app had to be opened first. The entry
  // marks this window alone as the other person's.
  await others.evaluate(() => sessionStorage.setItem('vorlane.refresh_token.user', '2'));
  await others.goto('/login');
  await new SignInPage(others, service).signIn(stranger);
  await expect(settings(others)).toHaveAccessibleName(/New/);

  // Each window renews its token, and is loaded anew.
  for (const window of [page, second, page, second]) {
    await window.reload();
    await expect(settings(window)).toHaveAccessibleName(/Sam/);
  }
  // The wait begins before the sign-out, because the second window reloads by itself and could do
  // so before a later wait.
  const startsAnew = second.waitForEvent('load');
  await signOut(page);
  await expect(page).toHaveURL(/\/login$/);
  await startsAnew;
  await expect(second).toHaveURL(/\/login$/);
  // Sam's sign-out must end only Sam's windows, so the other person is still signed in after a
  // reload.
  await others.reload();
  await expect(settings(others)).toHaveAccessibleName(/New/);
});

test('slow sign-out', async ({ page, service }) => {
  await service.signIn(page);
  await expect(settings(page)).toBeVisible();
  // The service takes four seconds to answer, and the time printed below shows whether the user
  // has to wait for it.
  await service.script('POST /auth/logout', { delayMs: 4000, status: 200, body: {} });
  await settings(page).click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click();
  const begun = Date.now();
  await page.waitForURL(/login$/);
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeVisible();
  console.log('login after', Date.now() - begun);
  // Waits longer than the delay of 4000 ms, so the late answer has arrived before the requests and
  // the storage are printed.
  await page.waitForTimeout(5000);
  console.log(
    (await service.requests())
      .filter(({ path }) => /logout|refresh/.test(path))
      .map(({ call }) => call),
  );
  console.log(await page.evaluate(() => JSON.stringify(localStorage)));
});

test('lost deletion', async ({ page, service, context }) => {
  await service.signIn(page);
  // Leaves an entry of the user in local storage, so the output at the end shows whether it
  // outlasts the account.
  await page.evaluate(() => localStorage.setItem('vorlane.unsavedWords.1.visit.quick', '{}'));
  const other = await context.newPage();
  await other.goto('/timeline');
  await page.goto('/settings/account');
  await page.getByRole('button', { name: 'Delete account' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('button').last().click();
  await dialog.getByRole('textbox').fill('Delete account');
  await dialog.getByRole('button').last().click();
  await service.script('DELETE /users/me', { drop: 'answer' }, 5);
  await dialog.getByRole('button', { name: 'Delete account' }).click();
  // The page must get here and report the deletion although the answer to its request was dropped.
  await expect(page).toHaveURL(/login$/);
  await page.screenshot({ path: '/tmp/signed/deleted.png' });
  await expect(page.getByText('Your account has been deleted')).toBeVisible();
  await other.waitForTimeout(2000);
  console.log(other.url(), await page.evaluate(() => JSON.stringify(localStorage)));
});
