import { expect, test } from './support/service.ts';
import { agreeAtWechat } from './support/wechat.ts';

test('a password leads in, and back to where the visitor wanted to go', async ({ page }) => {
  await page.goto('/timeline');
  await page.getByRole('tab', { name: 'Password' }).click();
  await page.getByLabel('Email or phone number').fill('sam@example.com');
  await page.getByLabel('Password', { exact: true }).fill('sample-pass-1');
  await page.getByRole('checkbox', { name: /I confirm/ }).check();
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await expect(page).toHaveURL(/\/timeline$/);
});

test('who was invited is still the guest of their host after a way through WeChat', async ({
  page,
  service,
}) => {
  await agreeAtWechat(page, 'stranger');
  await page.goto('/login?referral_code=FRIEND');
  await page.getByRole('button', { name: 'Back to sign in' }).click();
  await page.getByRole('checkbox', { name: /I confirm/ }).check();
  await page.getByRole('button', { name: /WeChat/ }).click();

  await expect(page.getByRole('heading', { name: 'One last step' })).toBeVisible();
  await page.getByLabel('Phone number').fill('13800000001');
  for (const consent of await page.getByRole('checkbox').all()) await consent.check();
  await page.getByRole('button', { name: /Send/ }).click();
  await expect.poll(service.codes).toHaveLength(1);
  const [sent] = await service.codes();
  await page.getByLabel('Verification code').fill(sent!.code);
  await page.getByRole('button', { name: 'Confirm and sign in' }).click();
  await expect(page).toHaveURL(/\/onboarding$/);
  const completed = (await service.requests()).find(({ path }) => path === '/auth/oauth/complete');
  expect(completed?.body).toMatchObject({ invite_code: '', referral_code: 'FRIEND' });
});
