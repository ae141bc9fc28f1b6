import type { Page } from '@playwright/test';
import { expect, type JourneyService, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';
import { untilFetchedAhead } from './support/untilFetchedAhead.ts';

const stranger = 'new@example.com';
const settings = (page: Page) => page.getByRole('button', { name: /^Personal settings/ });

async function signOut(page: Page) {
  await settings(page).click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click();
}

/** Opens the sign-in page in a window in which the stranger was signed in before. */
async function openAsStrangers(page: Page, service: JourneyService) {
  await page.goto(`${service.address}/api/v1/auth/config`);
  await page.evaluate(() => sessionStorage.setItem('vorlane.refresh_token.user', '2'));
  await page.goto('/login');
}

/** Expects that a link in a new tab opens with the user of this page. */
async function expectOwnLinks(page: Page, name: RegExp) {
  const opening = page.context().waitForEvent('page');
  const link = page.getByRole('link', { name: 'Profile', exact: true });
  await link.click({ modifiers: ['ControlOrMeta'] });
  const opened = await opening;
  await expect(settings(opened)).toHaveAccessibleName(name);
  await opened.close();
}

test('two users of one device can sign out separately, and keep their own data', async ({
  page,
  context,
  service,
}) => {
  await service.completeOnboarding(await service.newSession(stranger));
  const lasting = await context.newPage();
  await service.signIn(lasting);
  await expect(settings(lasting)).toBeVisible();

  await openAsStrangers(page, service);
  const signInPage = new SignInPage(page, service);
  await signInPage.enterPassword(stranger);
  await signInPage.field('rememberDevice').uncheck();
  await signInPage.button('signIn').click();
  await expect(settings(page)).toHaveAccessibleName(/New/);
  await lasting.evaluate(() => localStorage.setItem('vorlane.unsavedWords.1.visit.quick', '{}'));
  await page.reload();
  await expect(settings(page)).toHaveAccessibleName(/New/);
  await expectOwnLinks(lasting, /Sam/);
  await expectOwnLinks(page, /New/);

  // When a session expires or its user signs out, only this window must be signed out.
  await service.script('POST /auth/refresh', { status: 401 });
  await page.goto('/timeline');
  await expect(page).toHaveURL(/\/login$/);
  await signInPage.enterPassword(stranger);
  await signInPage.field('rememberDevice').uncheck();
  await signInPage.button('signIn').click();
  await expect(page).toHaveURL(/\/timeline$/);

  await signOut(page);
  await expect(signInPage.field('identifierLabel')).toBeVisible();
  await page.reload();
  await expect(signInPage.field('identifierLabel')).toBeVisible();
  await expect(page).toHaveURL(/\/login$/);

  await lasting.reload();
  await expect(settings(lasting)).toHaveAccessibleName(/Sam/);
  const words = () => localStorage.getItem('vorlane.unsavedWords.1.visit.quick');
  expect(await lasting.evaluate(words)).toBe('{}');
});

test('two users can stay signed in on one device, each in their own windows', async ({
  page,
  context,
  service,
}) => {
  await service.completeOnboarding(await service.newSession(stranger));
  await service.signIn(page);
  const second = await context.newPage();
  await second.goto('/timeline');
  await expect(settings(second)).toHaveAccessibleName(/Sam/);

  // The stranger signs in permanently, in a window in which they were signed in before.
  const others = await context.newPage();
  await openAsStrangers(others, service);
  await new SignInPage(others, service).signIn(stranger);
  await expect(settings(others)).toHaveAccessibleName(/New/);

  // Each reload also refreshes the token.
  for (const window of [page, second, page, second]) {
    await window.reload();
    await expect(settings(window)).toHaveAccessibleName(/Sam/);
  }
  // A new tab belongs to the user of its window, and not to the last user who has signed in.
  await expectOwnLinks(page, /Sam/);
  await expectOwnLinks(others, /New/);
  const startsAnew = second.waitForEvent('load');
  await signOut(page);
  await expect(page).toHaveURL(/\/login$/);
  await startsAnew;
  await expect(second).toHaveURL(/\/login$/);
  await others.reload();
  await expect(settings(others)).toHaveAccessibleName(/New/);
});

test('signing out without a network deletes the drafts of all windows', async ({
  page,
  context,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/chat');
  await page.getByRole('textbox').last().fill('What does the offer say?');
  const stored = () => page.evaluate(() => JSON.stringify([localStorage, sessionStorage]));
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
