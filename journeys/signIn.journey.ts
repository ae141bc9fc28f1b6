import { expect, test } from './support/service.ts';

test('a password leads in, and back to where the visitor wanted to go', async ({ page }) => {
  await page.goto('/timeline');
  await page.getByRole('tab', { name: 'Password' }).click();
  await page.getByLabel('Email or phone number').fill('sam@example.com');
  await page.getByLabel('Password', { exact: true }).fill('sample-pass-1');
  await page.getByRole('checkbox', { name: /I confirm/ }).check();
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await expect(page).toHaveURL(/\/timeline$/);
});
