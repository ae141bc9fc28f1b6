/*
 * Scrolls and clicks through the component demo and the style guide, without signing in. The first
 * test compares two signs of the reader's position, the link marked with aria-current and the hash
 * of the address, while the page moves down, to a linked section and back to the top. The last
 * test goes through the dialogs of the settings demo in order, and each dialog must close before
 * the next button in the preview can be used.
 */
import { expect, test } from './support/service.ts';

test('the address of the components page follows the section that the reader has scrolled to', async ({
  page,
}) => {
  const hash = () => page.evaluate(() => location.hash);
  const current = page.locator('[aria-current="location"]');

  await page.goto('/demo/components#charts');
  await expect(page.locator('#charts')).toBeInViewport();
  await expect(current).toHaveAttribute('href', '#charts');
  expect(await hash()).toBe('#charts');

  // The page grows while its samples load, so scroll until its end is reached.
  await expect(async () => {
    // One turn of the wheel may stop at an end that moves down later. The short timeout makes a
    // failed attempt give up soon, so that toPass turns the wheel again over the samples that have
    // loaded since.
    await page.mouse.wheel(0, 100_000);
    await expect(current).toHaveAttribute('href', '#radix', { timeout: 1_000 });
  }).toPass();
  await expect.poll(hash).toBe('#radix');

  await page.getByRole('link', { name: '浮层分层' }).click();
  await expect(current).toHaveAttribute('href', '#layers');
  await expect(page.locator('[data-trail]')).toHaveAttribute('href', '#feedback');

  // Above the first section the hash must become empty, so the page has to remove #layers and not
  // just stop updating it.
  await page.mouse.wheel(0, -100_000);
  await expect.poll(hash).toBe('');
});

test('the style guide is shown, and an address can point to one of its sections', async ({
  page,
}) => {
  await page.goto('/style#s-words');
  await expect(page.getByRole('heading', { name: 'Vorlane style guide' })).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Words', exact: true })).toBeInViewport();
});

test('the demo of the account settings works without an account', async ({ page }) => {
  await page.goto('/demo/components#settings');
  const preview = page.locator('#settings');
  const dialog = page.getByRole('dialog');
  await preview.getByRole('button', { name: '编辑资料' }).click();
  // Two spaces are not an empty value, so this shows that the demo ignores blanks when it checks
  // the name. The dialog must stay open after the refusal, because the next step fills the same
  // field.
  await dialog.getByRole('textbox', { name: '昵称' }).fill('  ');
  await dialog.getByRole('button', { name: '保存' }).click();
  await expect(page.getByText('请填写昵称')).toBeVisible();
  await dialog.getByRole('textbox', { name: '昵称' }).fill('小满');
  await dialog.getByRole('button', { name: '保存' }).click();
  await expect(preview.getByRole('heading', { name: '小满' })).toBeVisible();

  await preview.getByRole('button', { name: '去绑定' }).click();
  await dialog.getByRole('button', { name: '完成绑定（演示）' }).click();
  await expect(preview.getByText('已绑定微信账号')).toBeVisible();

  await preview.getByRole('button', { name: '注销账号' }).click();
  await dialog.getByRole('button', { name: '继续' }).click();
  await dialog.getByRole('button', { name: '继续' }).click();
  await dialog.getByRole('textbox').fill('注销账号');
  await dialog.getByRole('button', { name: '确认注销（演示）' }).click();
  await expect(page.getByText('真实账号未受影响')).toBeVisible();
});
