import type { Page } from '@playwright/test';
import { expect, test } from './support/service.ts';

/** Navigates like a link within the application, without reloading the page. */
const follow = (page: Page, path: string) =>
  page.evaluate((address) => {
    history.pushState(null, '', address);
    dispatchEvent(new PopStateEvent('popstate'));
  }, path);

test('every page loads the texts that it needs', async ({ page, service }) => {
  test.slow();
  const wholeTables: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/texts-all-')) wholeTables.push(page.url());
  });
  await page.goto('/login');
  await expect(page.getByRole('heading')).toBeVisible();
  await service.signIn(page);
  const pages = {
    '/settings/account': 'Account',
    '/settings/recording': 'Recording',
    '/feedback': 'Feedback',
    '/info': 'Turn every conversation into knowledge',
    '/download': 'Download',
    '/terms': 'Terms',
    '/demo/components': '组件与材质',
    '/demo/onboarding': 'Hi! What should we call you?',
    '/demo/persona': '人格图鉴',
    '/demo/summary-cards': '纪要卡片总览',
    '/style': 'Vorlane style guide',
    '/nowhere': 'Page not found',
  };
  for (const [path, name] of Object.entries(pages)) {
    await follow(page, path);
    await expect(page.getByRole('heading', { name }).first()).toBeVisible();
  }
  // The client loads a whole table of texts only if a text on the screen is missing.
  expect(wholeTables).toEqual([]);
});

test("texts that can't be loaded are shown in Chinese until they are available", async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await expect(page.getByRole('heading', { name: 'Record', exact: true })).toBeVisible();
  await page.route('**/texts-*-en.json', (route) => route.abort());
  await follow(page, '/feedback');
  await expect(page.getByText('关于什么？')).toBeVisible();
  await page.unroute('**/texts-*-en.json');
  await expect(page.getByText('关于什么？')).toBeHidden();
});

test('if no texts can be loaded, the page shows an error and can be reloaded', async ({ page }) => {
  await page.route('**/texts-*.json', (route) => route.abort());
  await page.goto('/login');
  await expect(page.getByText('Vorlane couldn’t be loaded.')).toBeVisible();
  await page.unroute('**/texts-*.json');
  await page.getByRole('link', { name: 'Retry' }).click();
  await expect(page.getByRole('heading')).toBeVisible();
});
