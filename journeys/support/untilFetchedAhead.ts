import { expect, type Page } from '@playwright/test';

/**
 * Waits until the page has preloaded the files that its user may need next. The page does so only when it is idle,
 * which may take seconds on a busy machine.
 */
export async function untilFetchedAhead(page: Page) {
  const countFiles = () =>
    page.evaluate(async () => {
      await new Promise((resolve) => requestIdleCallback(resolve, { timeout: 5000 }));
      await new Promise((resolve) => setTimeout(resolve, 1000));
      const fetched = performance.getEntriesByType('resource');
      return fetched.filter(({ name }) => name.includes('/assets/')).length;
    });
  await expect(async () => {
    const before = await countFiles();
    expect(await countFiles()).toBe(before);
  }).toPass();
}
