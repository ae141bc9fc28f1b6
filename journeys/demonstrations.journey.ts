/*
 * Both journeys use pages that work on sample data without signing in. The list of requests that
 * the service received is read at the very end, so it covers whatever the earlier steps caused. An
 * empty list then shows that playing, checking in and navigating stayed within the page.
 */
import { expect, test } from './support/service.ts';

test('a visitor can read and play a sample recording without sending a request to the service', async ({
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
  // Start waiting before the click, since the response could otherwise arrive unnoticed. Status
  // 206 with a content range shows that the audio is served in parts, as a jump to a late line
  // needs.
  const rest = page.waitForResponse(
    (answer) => answer.url().endsWith('.mp3') && answer.status() === 206,
  );
  await lastLine.getByRole('button').first().click();
  expect((await rest).headers()['content-range']).toMatch(/^bytes \d+-/);
  await expect(lastLine).toHaveAttribute('aria-current', 'true');
  await expect(page.getByRole('button', { name: 'Pause the recording' })).toBeVisible();
  expect(await service.requests()).toEqual([]);
});

test('a check-in in the growth demo lets the sample plant grow without sending a request to the service', async ({
  page,
  service,
}) => {
  await page.goto('/growthdemo/nature');
  await page.getByRole('button', { name: '签到 +10 XP' }).click();
  await expect(page.getByText('做得好，小芽又长高了一点')).toBeVisible();
  await expect(page.getByText('已连续 4 天')).toHaveCount(2);
  await page.getByRole('link', { name: '对比现版' }).click();
  await page.getByRole('link', { name: 'H5' }).click();
  await expect(page).toHaveURL(/\/growthdemo\?platform=h5$/);
  await expect(page.getByRole('heading', { name: '灵感收集者' })).toBeVisible();
  // Two links were followed since the check-in, so two steps back return to the nature page.
  await page.goBack();
  await page.goBack();
  await expect(page.getByText('DEMO · 自然系方案 · 模拟数据')).toBeVisible();
  expect(await service.requests()).toEqual([]);
});
