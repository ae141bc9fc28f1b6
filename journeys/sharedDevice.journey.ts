import type { Page } from '@playwright/test';
import { expect, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';

const stranger = 'new@example.com';
const settings = (page: Page) => page.getByRole('button', { name: /^Personal settings/ });

test('of two people at one device, each leaves with what is theirs', async ({
  page,
  context,
  service,
}) => {
  await service.completeOnboarding(await service.newSession(stranger));
  await page.goto('/login');
  const signInPage = new SignInPage(page, service);
  await signInPage.enterPassword(stranger);
  await signInPage.field('rememberDevice').uncheck();
  await signInPage.button('signIn').click();
  await expect(settings(page)).toBeVisible();

  const lasting = await context.newPage();
  await service.signIn(lasting);
  await expect(settings(lasting)).toBeVisible();
  await lasting.evaluate(() => localStorage.setItem('vorlane.unsavedWords.1.visit.quick', '{}'));
  await page.reload();
  await expect(settings(page)).toHaveAccessibleName(/New/);

  // A session that ends by itself ends for its window alone, and so does one that is ended.
  await service.script('GET /moments*', { status: 401 });
  await service.script('POST /auth/refresh', { status: 401 });
  await page.goto('/timeline');
  await expect(page).toHaveURL(/\/login$/);
  await signInPage.enterPassword(stranger);
  await signInPage.field('rememberDevice').uncheck();
  await signInPage.button('signIn').click();
  await expect(page).toHaveURL(/\/timeline$/);

  await settings(page).click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click();
  await expect(signInPage.field('identifierLabel')).toBeVisible();
  await page.reload();
  await expect(signInPage.field('identifierLabel')).toBeVisible();
  await expect(page).toHaveURL(/\/login$/);

  await lasting.reload();
  await expect(settings(lasting)).toHaveAccessibleName(/Sam/);
  const words = () => localStorage.getItem('vorlane.unsavedWords.1.visit.quick');
  expect(await lasting.evaluate(words)).toBe('{}');
});
