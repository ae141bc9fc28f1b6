import { expect, type Page } from '@playwright/test';

/** An open page fetches what its user will need next, when it has nothing else to do: where it is busy, after seconds. */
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
