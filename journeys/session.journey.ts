/*
 * Checks how a session is started, renewed, shared between windows and ended. The tests sign in
 * through the service or the form, script the answers to token refreshes, and then read addresses,
 * stored tokens and the service's list of requests. A remembered session keeps its token in
 * localStorage and any other in sessionStorage, so windows come to share them in different ways.
 * Scripts must be set before the navigation that causes the request.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';
import { slowDownStorage } from './support/slowStorage.ts';

const expired = 'Your session expired. Please sign in again.';

async function signOut(page: Page) {
  await page.getByRole('button', { name: 'Personal settings' }).click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  await page
    .getByRole('dialog', { name: 'Sign out?' })
    .getByRole('button', { name: 'Sign out' })
    .click();
}

test('windows that start or come online together use each token and send each event only once', async ({
  page,
  context,
  service,
}) => {
  await service.signIn(page);
  await slowDownStorage(context);
  const other = await context.newPage();
  await other.goto('/download');
  // Leave both pages, so that none of their requests are counted.
  for (const window of [page, other]) await window.goto('about:blank');
  await service.reset();
  // Returns the bodies of the calls to one path, so the same helper can count requests and compare
  // the tokens they carried.
  const asked = async (called: string) =>
    (await service.requests()).filter(({ path }) => path === called).map(({ body }) => body);

  // The delay keeps the first refresh unfinished while the other window starts, so both need a
  // token at the same time.
  await service.script('POST /auth/refresh', { delayMs: 1000 }, 2);
  await Promise.all([page.goto('/timeline'), other.goto('/projects')]);
  await expect.poll(() => asked('/users/me')).toHaveLength(2);
  await expect(page).toHaveURL(/\/timeline$/);
  await expect(other).toHaveURL(/\/projects$/);
  const [first, second] = await asked('/auth/refresh');
  // Different bodies mean that the second window waited and used the renewed token. Equal ones
  // would mean that a token was spent twice.
  expect(second).not.toEqual(first);

  const batches = '/analytics/behavior-events:batch';
  await service.script(`POST ${batches}`, { status: 200, body: {}, delayMs: 1000 }, 2);
  // The event is stored while both windows are offline, so that neither can send it before they
  // come online together.
  await context.setOffline(true);
  await page.evaluate(() => {
    const event = { context: { eventId: 'e1' }, profileAction: { action: 1 } };
    localStorage.setItem('vorlane.behavior_outbox.1.1', JSON.stringify([event]));
  });
  await page.waitForTimeout(500);
  await context.setOffline(false);
  await expect.poll(() => asked(batches)).toHaveLength(1);
  // The poll ends at the first batch. A duplicate from the other window could come later, so wait
  // again before the final count.
  await page.waitForTimeout(1000);
  expect(await asked(batches)).toHaveLength(1);
});

test('a reload while the session is being refreshed keeps the user signed in', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // The service receives this refresh, but its answer is lost, so the page is left with the old
  // token when it reloads.
  await service.script('POST /auth/refresh', { drop: 'answer' });
  await page.goto('/timeline');
  await page.reload();
  // A request for the user shows that the session was restored. Checking the address alone could
  // pass before the refresh has ended.
  await expect
    .poll(async () => (await service.requests()).map(({ path }) => path))
    .toContain('/users/me');
  await expect(page).toHaveURL(/\/timeline$/);
});

test('an unavailable service shows an error at the start, and signs the user in when it is back', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await service.script('POST /auth/refresh', { status: 503 }, 3);
  // After the scripted failures, further attempts are held. The error therefore stays on the page
  // until it has been checked, and the release lets the waiting attempt succeed.
  await service.hold('POST /auth/refresh');
  await page.goto('/timeline');
  await expect(page.getByRole('alert')).toHaveText(/^The service is temporarily unavailable/);
  await expect(page.getByRole('button', { name: /^Trace ID/ })).toBeVisible();
  await service.release();
  await expect(page.getByRole('button', { name: 'Personal settings' })).toBeVisible();
});

test('a window whose session is not remembered can be duplicated', async ({ page, service }) => {
  const { refreshToken } = await service.newSession();
  // Storage can only be written on a page of the same origin. An answer of the API serves for
  // this, because the application itself would start without the token.
  await page.goto(`${service.address}/api/v1/auth/config`);
  await page.evaluate(
    (token) => sessionStorage.setItem('vorlane.refresh_token', token),
    refreshToken,
  );
  await page.goto(service.address);
  await expect(page.getByRole('button', { name: 'Personal settings' })).toBeVisible();
  const token = (of: Page) => of.evaluate(() => sessionStorage.getItem('vorlane.refresh_token'));
  const before = await token(page);

  const opened = page.waitForEvent('popup');
  // A window opened by a script starts with a copy of its opener's sessionStorage, so both hold
  // the same token at first. The `void` keeps the window object from being returned, as it can't
  // be passed to the test.
  await page.evaluate(() => void window.open('/timeline'));
  const duplicate = await opened;
  await expect(duplicate.getByRole('button', { name: 'Personal settings' })).toBeVisible();
  const renewed = await token(duplicate);
  expect(renewed).not.toBe(before);
  // The duplicate has spent the token they shared, so the first window must take over the new one
  // to stay signed in.
  await expect.poll(() => token(page)).toBe(renewed);

  // The other window must reload, so that its memory contains no data of the account.
  const startsAnew = page.waitForEvent('load');
  await signOut(duplicate);
  await startsAnew;
  await expect(page).toHaveURL(/\/login$/);
});

test('a session that is not remembered also applies to new tabs, and ends in all of them at once', async ({
  page,
  context,
  service,
}) => {
  const settings = (tab: Page) => tab.getByRole('button', { name: 'Personal settings' });
  // This tab is on the sign-in page before the session exists. It serves at the end to show which
  // tabs the session reaches.
  const opened = await context.newPage();
  await opened.goto('/login');
  await page.goto('/login');
  const signInPage = new SignInPage(page, service);
  await signInPage.enterPassword();
  await signInPage.field('rememberDevice').uncheck();
  await signInPage.button('signIn').click();
  await expect(settings(page)).toBeVisible();

  // Unlike a window opened by a script, this tab starts with an empty sessionStorage, so it has to
  // get the session from a tab that is already signed in.
  const second = await context.newPage();
  await second.goto('/timeline');
  await expect(settings(second)).toBeVisible();
  await expect(second).toHaveURL(/\/timeline$/);

  // Leave the first tab, so that its token is outdated when it returns. The second tab only shows a public page, but
  // must have renewed the session before.
  const renewal = second.waitForResponse('**/auth/refresh');
  await second.goto('/privacy');
  await renewal;
  await page.goto('about:blank');
  const third = await context.newPage();
  await third.goto('/projects');
  await expect(settings(third)).toBeVisible();
  await service.refuseSpentTokens();
  // The first tab was away while the third started, so the token it kept may be spent. It can
  // return only with the current one from another tab.
  for (const tab of [page, second]) await tab.goto('/timeline');
  // The tabs reload one after another, so each must cope with the renewals of those before it.
  for (const tab of [page, second, third]) {
    await expect(settings(tab)).toBeVisible();
    await tab.reload();
    await expect(settings(tab)).toBeVisible();
  }

  // This tab was opened before the sign-in, so the session doesn't apply to it.
  await expect(opened).toHaveURL(/\/login$/);
  const publicPage = await context.newPage();
  await publicPage.goto('/info');
  await publicPage.getByRole('link', { name: 'Get started' }).first().click();
  await expect(settings(publicPage)).toBeVisible();

  await signOut(third);
  // The sign-out happens in the third tab alone; the others must leave without a reload by the
  // test.
  for (const tab of [page, second, third, publicPage]) await expect(tab).toHaveURL(/\/login$/);
  const later = await context.newPage();
  await later.goto('/timeline');
  await expect(later).toHaveURL(/\/login$/);
  // A session that isn't remembered must leave no token in localStorage, where it would outlast
  // the tabs.
  expect(await later.evaluate(() => localStorage.getItem('vorlane.refresh_token'))).toBeNull();
});

test('a user whose token was used by somebody else must sign in again, and returns to the same page', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const stolen = { status: 401, body: { code: 'AUTH_TOKEN_REUSE_DETECTED' } };
  await service.script('POST /auth/refresh', stolen);
  // The fragment is part of the address to return to, so the check at the end covers more than the
  // path.
  await page.goto('/timeline#today');
  await expect(page).toHaveURL(/\/login$/);
  await expect(page.getByRole('alert')).toHaveText(expired);
  expect(await page.evaluate(() => localStorage.getItem('vorlane.refresh_token'))).toBeNull();

  await new SignInPage(page, service).signIn();
  await expect(page).toHaveURL(/\/timeline#today$/);
});

test('a user whose session expires during an edit can sign in, return to the same page, and keep the text', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/settings#name');
  await page.getByRole('button', { name: 'Edit name' }).click();
  // Both refusals are needed. After the first alone, the page would refresh its token and repeat
  // the change; the second ends the session.
  await service.script('PATCH /users/me', { status: 401 });
  await service.script('POST /auth/refresh', { status: 401 });
  const name = page.getByRole('textbox', { name: 'Name' });
  await name.fill('Samira');
  await name.press('Enter');
  await expect(page).toHaveURL(/\/login$/);
  await expect(page.getByRole('alert')).toHaveText(expired);

  await new SignInPage(page, service).signIn();
  await expect(page).toHaveURL(/\/settings#name$/);
  // The name was never accepted before the sign-in, so it can appear here only if the page kept
  // it.
  await expect(page.getByText('Samira')).toBeVisible();
});

test("an expired session doesn't prevent any window from opening a public page", async ({
  page,
  context,
  service,
}) => {
  await service.signIn(page);
  await page.goto('about:blank');
  const windows = [page, await context.newPage()];
  // The delay lets both windows open while the refusal is still under way.
  await service.script('POST /auth/refresh', { status: 401, delayMs: 500 });
  // Waiting for a quiet network gives a late redirect to the sign-in page time to happen before
  // the address is checked.
  const open = (window: Page) =>
    window.goto(`${service.address}/privacy`, { waitUntil: 'networkidle' });
  await Promise.all(windows.map(open));
  for (const window of windows) await expect(window).toHaveURL(/\/privacy$/);
  const token = () => page.evaluate(() => localStorage.getItem('vorlane.refresh_token'));
  await expect.poll(token).toBeNull();
});

test('signing out and signing in apply to every window', async ({ page, context, service }) => {
  await service.signIn(page);
  const other = await context.newPage();
  await other.goto('/projects');
  await expect(other.getByRole('button', { name: 'Personal settings' })).toBeVisible();

  await signOut(page);
  // The address changes before the page reloads, so wait for the form.
  for (const window of [page, other])
    await expect(new SignInPage(window, service).field('identifierLabel')).toBeVisible();
  // Both windows end their session, but the service must be told once, by the window in which the
  // user signed out.
  const signOuts = async () =>
    (await service.requests()).filter(({ path }) => path === '/auth/logout').length;
  await expect.poll(signOuts).toBe(1);

  await service.signIn(page);
  await expect(other.getByRole('button', { name: 'Personal settings' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Personal settings' })).toBeVisible();
});

test('a token that expires during several requests is refreshed once for all of them', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // Leave the first page, so that none of its requests are counted.
  await page.goto('about:blank');
  await service.reset();
  const calls = ['/projects', '/profile/chat/sessions'];
  // The refusals are held until both requests have arrived. Otherwise the first could be answered
  // and refreshed before the second was sent, and nothing would overlap.
  for (const path of calls) await service.script(`GET ${path}`, { status: 401, held: true });
  await page.goto('/timeline');
  const asked = async (...paths: string[]) =>
    (await service.requests()).filter(({ path }) => paths.includes(path)).length;
  await expect.poll(() => asked(...calls)).toBe(2);
  await service.release();
  // Each of the two calls is sent again after the refresh, which makes 2 + 2 = 4.
  await expect.poll(() => asked(...calls)).toBe(4);
  // The first refresh restores the session, and the second one replaces the expired token.
  expect(await asked('/auth/refresh')).toBe(2);
  await expect(page).toHaveURL(/\/timeline$/);
});
