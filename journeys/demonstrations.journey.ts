import { expect, test } from './support/service.ts';

test('whoever has no link yet reads and hears a whole shared meeting', async ({
  page,
  service,
}) => {
  await page.goto('/share/demo');
  await expect(page.getByText('This is sample content')).toBeVisible();
  await expect(page.getByText('The voices are synthetic.')).toBeVisible();
  await expect(page).toHaveTitle(/^游乐场项目启动会/);
  const question = page.getByText('游乐场叫什么名字？', { exact: true });
  await expect(question).toBeVisible();

  await page.getByRole('tab', { name: 'Transcript' }).click();
  await page.mouse.wheel(0, 100_000);
  const lastLine = page.locator('[data-transcript-line]').filter({ hasText: '散会以后' });
  const rest = page.waitForResponse(
    (answer) => answer.url().endsWith('.mp3') && answer.status() === 206,
  );
  await lastLine.getByRole('button').first().click();
  expect((await rest).headers()['content-range']).toMatch(/^bytes \d+-/);
  await expect(lastLine).toHaveAttribute('aria-current', 'true');
  await expect(page.getByRole('button', { name: 'Pause the recording' })).toBeVisible();
  expect(await service.requests()).toEqual([]);
});
