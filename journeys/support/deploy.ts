import type { Page } from '@playwright/test';

/**
 * Removes all files that the open page has not loaded yet, as a deployment does. After the next navigation, all files
 * are available again.
 */
export async function deploy(page: Page) {
  let gone = true;
  page.on('request', (request) => {
    if (request.isNavigationRequest()) gone = false;
  });
  await page.route('**/assets/*', (route) =>
    gone ? route.fulfill({ status: 404 }) : route.continue(),
  );
}
