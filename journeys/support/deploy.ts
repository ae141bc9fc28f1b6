import type { Page } from '@playwright/test';

/** Takes away whatever the open page has not fetched yet. The next page gets everything again. */
export async function deploy(page: Page) {
  let gone = true;
  page.on('request', (request) => {
    if (request.isNavigationRequest()) gone = false;
  });
  await page.route('**/assets/*', (route) =>
    gone ? route.fulfill({ status: 404 }) : route.continue(),
  );
}
