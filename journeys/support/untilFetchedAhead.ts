import { expect, type Page } from '@playwright/test';

/** An open page fetches what its user will need next. */
export async function untilFetchedAhead(page: Page) {
  const countFiles = () => page.evaluate(() => performance.getEntriesByType('resource').length);
  await expect(async () => {
    const before = await countFiles();
    await page.waitForTimeout(1000);
    expect(await countFiles()).toBe(before);
  }).toPass();
}
