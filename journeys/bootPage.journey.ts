import type { Page } from '@playwright/test';
import { expect, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';
import { deploy } from './support/deploy.ts';
import { untilFetchedAhead } from './support/untilFetchedAhead.ts';

const addressOf = (page: Page) =>
  page.evaluate(() => location.pathname + location.search + location.hash);

for (const [theme, ground] of [
  ['green', 'rgb(33, 33, 33)'],
  ['velisse', 'rgb(18, 12, 44)'],
  // Drawn in the light only.
  ['holland', 'rgb(244, 244, 240)'],
]) {
  test(`asked for the dark, ${theme} has its ground in the first frame`, async ({ page }) => {
    await page.addInitScript(
      (id) =>
        localStorage.setItem(
          'vorlane.ui2.preferences',
          JSON.stringify({ theme: id, appearance: 'dark' }),
        ),
      theme,
    );
    // Nothing of the application runs: what is painted is the work of the boot page alone.
    await page.route('**/assets/*.js', (route) => route.abort());
    await page.goto('/login');
    await expect(page.locator('body')).toHaveCSS('background-color', ground!);
  });
}

test('an old browser is told what it lacks, and can try again where it is', async ({ page }) => {
  await page.addInitScript(() => {
    const supports = CSS.supports.bind(CSS);
    CSS.supports = (property: string, value?: string) =>
      property !== 'container-type' && supports(property, value!);
  });
  await page.goto('/timeline');
  await expect(page.getByRole('heading', { name: '更新后即可继续使用' })).toBeVisible();
  await expect(page.locator('#root')).toBeHidden();
  await page.getByRole('link', { name: '更新后重试' }).click();
  await expect(page).toHaveURL(/\/timeline$/);

  await page.goto('/unsupported-browser.html');
  await expect(page.getByRole('heading', { name: '更新后即可继续使用' })).toBeVisible();
});

for (const file of ['index', 'main'])
  test(`a client whose ${file} file is missing says so, and can be tried again`, async ({
    page,
  }) => {
    await page.route(`**/assets/${file}-*.js`, (route) => route.fulfill({ status: 404 }));
    await page.goto('/login');
    const retry = page.getByRole('link', { name: 'Retry' });
    await expect(retry).toBeVisible();
    await page.unrouteAll();
    await retry.click();
    await expect(page.getByRole('heading', { name: 'Sign in to Vorlane' })).toBeVisible();
    await expect(retry).toBeHidden();
  });

test('a slow start shows that something is under way', async ({ page }) => {
  let arrive = () => {};
  const network = new Promise<void>((resolve) => (arrive = resolve));
  await page.route('**/assets/main-*.js', (route) => network.then(() => route.continue()));
  await page.goto('/login', { waitUntil: 'commit' });
  const wait = page.locator('#starting');
  await expect(wait).toHaveCSS('opacity', '0.4');
  arrive();
  await expect(page.getByRole('heading', { name: 'Sign in to Vorlane' })).toBeVisible();
  await expect(wait).toBeHidden();
});

test('signed out, every page leads to the sign-in and remembers where to come back to', async ({
  page,
}) => {
  await page.goto('/v2/moments/12?tab=summary#decisions');
  await expect(page).toHaveURL(/\/login$/);
  expect(await page.evaluate(() => history.state.usr)).toEqual({
    returnTo: '/moments/12?tab=summary#decisions',
  });
});

test('signed in, old and shortened addresses lead on', async ({ page, service }) => {
  await service.signIn(page);
  for (const [from, to] of [
    ['/v2/settings/about?x=1#y', '/settings/about?x=1#y'],
    ['/assistant/anything', '/chat'],
    ['/app/moments', '/'],
    ['/meetings/12345', '/moments/12345'],
    ['/meetings/vorlane-demo/sessions/3', '/meetings'],
    ['/meetings/spring-summit/schedule?q=tide', '/meetings/spring-summit?q=tide#schedule'],
  ] as const) {
    await page.goto(from);
    await expect.poll(() => addressOf(page), from).toBe(to);
  }
  const body = { edition: 'personal', providers: {} };
  await service.script('GET /auth/config', { status: 200, body });
  await page.goto('/enterprise/knowledge');
  await expect.poll(() => addressOf(page)).toBe('/');
  await page.goto('/nowhere');
  await expect(page.getByRole('heading', { name: 'Page not found' })).toBeVisible();
  await page.getByRole('link', { name: 'Back to home' }).click();
  await expect(page).toHaveURL(service.address);
});

test('who has not introduced themselves is asked to', async ({ page, service }) => {
  await service.signIn(page, 'new@example.com');
  await page.goto('/profile');
  await expect(page).toHaveURL(/\/onboarding$/);
  expect(await page.evaluate(() => history.state.usr.returnTo)).toBe('/profile');
});

test('a page that a deployment took away reloads once, then says so', async ({ page, service }) => {
  await service.signIn(page);
  let visits = 0;
  page.on('domcontentloaded', () => (visits += 1));
  const takeAway = () =>
    page.route('**/assets/TimelinePage-*.js', (route) => route.fulfill({ status: 404 }));
  await takeAway();
  await page.goto('/timeline');
  const failure = page.getByRole('heading', { name: 'This page couldn’t be loaded' });
  await expect(failure).toBeVisible();
  expect(visits).toBe(2);

  await page.unrouteAll();
  const retry = page.getByRole('button', { name: 'Retry' });
  await expect(async () => {
    // It may be there by itself before the button is pressed.
    if (await retry.isVisible()) await retry.click({ timeout: 1000 });
    await expect(page.getByRole('heading', { name: 'Recordings', exact: true })).toBeVisible();
  }).toPass();

  // The next deployment may take it away again.
  // A reload that the button has asked for may still be on its way.
  await page.goto('about:blank');
  await takeAway();
  visits = 0;
  await page.goto('/timeline');
  await expect(failure).toBeVisible();
  expect(visits).toBe(2);
});

test('a sign-in page left open over a deployment still leads inside', async ({ page, service }) => {
  await page.goto('/login');
  const signIn = new SignInPage(page, service);
  await signIn.enterPassword();
  await untilFetchedAhead(page);
  await deploy(page);
  await signIn.button('signIn').click();
  await expect(page.locator('#vl-main')).toBeVisible();
});

test('what somebody has typed stays until they reload the page of a new deployment', async ({
  page,
}) => {
  await page.goto('/login');
  const field = page.getByRole('textbox').first();
  await field.fill('sam@example.com');
  await deploy(page);
  await page.getByRole('button', { name: 'Language: English' }).click();
  await expect(page.getByText('Copy what you haven’t saved')).toBeVisible();
  await expect(field).toHaveValue('sam@example.com');
  await page.getByRole('button', { name: 'Reload' }).click();
  await expect(field).toHaveValue('');
});

test('a language that a deployment took away is there after all', async ({ page, service }) => {
  await service.signIn(page);
  await expect(page.locator('#vl-main')).toBeVisible();
  await untilFetchedAhead(page);
  await deploy(page);
  await page.getByRole('button', { name: 'Personal settings' }).click();
  await page.getByRole('menuitem', { name: /^Language/ }).click();
  await page.getByRole('menuitemradio', { name: 'Français' }).click();
  await expect(page.getByRole('link', { name: 'Profil', exact: true })).toBeVisible();
});

test('without a network a page that was never shown leads home, and opens by itself once there is one', async ({
  context,
  page,
  service,
}) => {
  await service.signIn(page);
  const profile = page.getByRole('link', { name: 'Profile' });
  await expect(profile).toBeVisible();
  await context.setOffline(true);
  await profile.click();
  const offline = page.getByRole('button', { name: 'You’re offline', exact: true });
  await expect(offline).toBeDisabled();
  await page.getByRole('link', { name: 'Back to home' }).click();
  await profile.click();
  await expect(offline).toBeDisabled();

  await context.setOffline(false);
  await expect(page.getByRole('heading', { name: 'Profile' })).toBeVisible();
});

test('a page that is asked for while the service is down leaves the user inside, and opens once it is back', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const profile = page.getByRole('link', { name: 'Profile' });
  await expect(profile).toBeVisible();
  await service.stop();
  await profile.click();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByText('Check your network and try again.')).toBeVisible();

  await service.start();
  await expect(page.getByRole('heading', { name: 'Profile' })).toBeVisible();
});

test('a session that the service cannot renew yet waits for it', async ({ page, service }) => {
  await service.signIn(page);
  await service.script('POST /auth/refresh', { status: 503 }, 3);
  // The page tries again by itself, too.
  await service.hold('POST /auth/refresh');
  await page.goto('/timeline');
  await expect(page.getByRole('alert')).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  await service.release();
  await expect(page.getByRole('alert')).toBeHidden();
  await expect(page).toHaveURL(/\/timeline$/);
});

test('each window of the desktop shell starts only what is its own', async ({ page, service }) => {
  const refreshes = async () =>
    (await service.requests()).filter(({ path }) => path === '/auth/refresh').length;
  const openWindow = async (windowId: string) => {
    await page.addInitScript(
      (id) =>
        Object.assign(window, { appshell: { platform: 'desktop', os: 'linux', windowId: id } }),
      windowId,
    );
    await service.reset();
    await page.goto('/download');
  };

  await service.signIn(page);
  await expect.poll(refreshes).toBe(1);
  await openWindow('main');
  await expect(page).toHaveURL(service.address);
  await expect.poll(refreshes).toBe(1);

  await openWindow('transcript');
  await page.waitForLoadState('networkidle');
  expect(await refreshes()).toBe(0);
});
