/*
 * Blocks the script with the English texts for the first visit, and lifts the block before the
 * click on Retry, so that the second attempt can succeed.
 */
import { expect, test } from './support/service.ts';

test('if no texts can be loaded, the page shows an error and can be reloaded', async ({ page }) => {
  await page.route('**/en-*.js', (route) => route.abort());
  await page.goto('/login');
  await expect(page.getByText('Vorlane couldn’t be loaded.')).toBeVisible();
  await page.unroute('**/en-*.js');
  await page.getByRole('link', { name: 'Retry' }).click();
  await expect(page.getByRole('heading')).toBeVisible();
});
