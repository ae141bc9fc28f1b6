import type { Page } from '@playwright/test';
import { expect, test } from './support/service.ts';

/** Goes there as a link would, without loading the application anew. */
const follow = (page: Page, path: string) =>
  page.evaluate((address) => {
    history.pushState(null, '', address);
    dispatchEvent(new PopStateEvent('popstate'));
  }, path);

test('every page brings the texts that it needs', async ({ page, service }) => {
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
  // A whole table is fetched where a text is missing on the screen.
  expect(wholeTables).toEqual([]);
});

test('texts that cannot be fetched are Chinese until they can', async ({ page, service }) => {
  await service.signIn(page);
  await expect(page.getByRole('heading', { name: 'Record', exact: true })).toBeVisible();
  await page.route('**/texts-*-en.json', (route) => route.abort());
  await follow(page, '/feedback');
  await expect(page.getByText('关于什么？')).toBeVisible();
  await page.unroute('**/texts-*-en.json');
  await expect(page.getByText('关于什么？')).toBeHidden();
});

test('without any texts the boot page tells of it, and tries again', async ({ page }) => {
  await page.route('**/texts-*.json', (route) => route.abort());
  await page.goto('/login');
  await expect(page.getByText('Vorlane couldn’t be loaded.')).toBeVisible();
  await page.unroute('**/texts-*.json');
  await page.getByRole('link', { name: 'Retry' }).click();
  await expect(page.getByRole('heading')).toBeVisible();
});
