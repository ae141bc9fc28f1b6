/*
 * Checks how the client starts and recovers: the first frame, old browsers, redirects, missing
 * scripts, deployments, and a network or service that is down. The tests intercept requests for
 * script files or control the service to cause a failure, check what the user sees, then end the
 * failure and check that the page works again. Interceptions stay active across page loads, so a
 * test has to remove them before it expects a recovery.
 */
import type { Page } from '@playwright/test';
import { deploy } from './support/deploy.ts';
import { expect, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';
import { untilFetchedAhead } from './support/untilFetchedAhead.ts';

/**
 * Leaves out the origin, so the result can be compared with a path such as
 * `/settings/about?x=1#y`.
 */
const addressOf = (page: Page) =>
  page.evaluate(() => location.pathname + location.search + location.hash);

for (const [theme, ground] of [
  ['green', 'rgb(33, 33, 33)'],
  ['velisse', 'rgb(18, 12, 44)'],
  // This theme has no dark colours.
  ['holland', 'rgb(244, 244, 240)'],
]) {
  test(`with a dark appearance, the first frame has the background of the theme ${theme}`, async ({
    page,
  }) => {
    // Runs before the page's own scripts, so the preferences are already stored when the inline
    // script reads them.
    await page.addInitScript(
      (id) =>
        localStorage.setItem(
          'vorlane.ui2.preferences',
          JSON.stringify({ theme: id, appearance: 'dark' }),
        ),
      theme,
    );
    // Block the application's scripts, so that only the inline script of `index.html` can set the background.
    await page.route('**/assets/*.js', (route) => route.abort());
    await page.goto('/login');
    await expect(page.locator('body')).toHaveCSS('background-color', ground!);
  });
}

test("the first frame has the signed-in user's skin", async ({ page, service }) => {
  await service.signIn(page);
  await expect(page.getByRole('button', { name: 'Personal settings' })).toBeVisible();
  // The scripts are blocked only after this point, because signing in needs them.
  await page.evaluate(() => localStorage.setItem('vorlane.skin', 'cyber'));
  await page.route('**/assets/*.js', (route) => route.abort());
  await page.goto('/timeline');
  await expect(page.locator('html')).toHaveAttribute('data-skin', 'cyber');
});

test('an outdated browser shows what is missing, and a link opens the same page again', async ({
  page,
}) => {
  // Makes the browser deny support for `container-type`, and passes questions about other
  // properties on to the real function. The replacement applies to every later page load of this
  // test too, so the link below leads to the right address but the browser still counts as
  // outdated.
  await page.addInitScript(() => {
    const supports = CSS.supports.bind(CSS);
    CSS.supports = (property: string, value?: string) =>
      property !== 'container-type' && supports(property, value!);
  });
  await page.goto('/timeline');
  await expect(page.getByRole('heading', { name: '更新后即可继续使用' })).toBeVisible();
  await expect(page.locator('#root')).toBeHidden();
  await page.getByRole('link', { name: 'Try again after the update' }).click();
  await expect(page).toHaveURL(/\/timeline$/);

  await page.goto('/unsupported-browser.html');
  await expect(page.getByRole('heading', { name: '更新后即可继续使用' })).toBeVisible();
});

// Each of the two files is taken away alone, so the error page must not depend on either of them.
for (const file of ['index', 'main'])
  test(`if the ${file} file of the client is missing, the page shows an error and can be reloaded`, async ({
    page,
  }) => {
    await page.route(`**/assets/${file}-*.js`, (route) => route.fulfill({ status: 404 }));
    await page.goto('/login');
    const retry = page.getByRole('link', { name: 'Retry' });
    await expect(retry).toBeVisible();
    // Give the real files back before the click, since the link loads the page again.
    await page.unrouteAll();
    await retry.click();
    await expect(page.getByRole('heading', { name: 'Sign in to Vorlane' })).toBeVisible();
    await expect(retry).toBeHidden();
  });

test('a slow start shows a loading indicator', async ({ page }) => {
  // The promise's callback runs at once and replaces `arrive` with the function that lets the
  // script through.
  let arrive = () => {};
  const network = new Promise<void>((resolve) => (arrive = resolve));
  await page.route('**/assets/main-*.js', (route) => network.then(() => route.continue()));
  // The default would wait for the `load` event, which can't come while the script is held back.
  await page.goto('/login', { waitUntil: 'commit' });
  const wait = page.locator('#starting');
  await expect(wait).toHaveCSS('opacity', '0.4');
  arrive();
  await expect(page.getByRole('heading', { name: 'Sign in to Vorlane' })).toBeVisible();
  await expect(wait).toBeHidden();
});

test('signed-out users are redirected to the sign-in page, which remembers the address to return to', async ({
  page,
}) => {
  await page.goto('/v2/moments/12?tab=summary#decisions');
  await expect(page).toHaveURL(/\/login$/);
  // The address to return to is kept in the history entry, so the URL stays a plain `/login`. The
  // old prefix `/v2` is dropped, while the query and the hash are kept.
  expect(await page.evaluate(() => history.state.usr)).toEqual({
    returnTo: '/moments/12?tab=summary#decisions',
  });
});

test('old and shortened addresses redirect signed-in users to the current ones', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // The pairs also cover what happens to the rest of the address. In the last one, the path
  // segment `schedule` becomes the hash and goes behind the query.
  for (const [from, to] of [
    ['/v2/settings/about?x=1#y', '/settings/about?x=1#y'],
    ['/assistant/anything', '/chat'],
    ['/app/moments', '/'],
    ['/meetings/12345', '/moments/12345'],
    ['/meetings/vorlane-demo/sessions/3', '/meetings'],
    ['/meetings/spring-summit/schedule?q=tide', '/meetings/spring-summit?q=tide#schedule'],
  ] as const) {
    await page.goto(from);
    // Poll, because the client redirects by itself and may do so only after `goto` has returned.
    await expect.poll(() => addressOf(page), from).toBe(to);
  }
  const body = { edition: 'personal', providers: {} };
  // Set before the next visit, so that the page starts with an edition for which the knowledge
  // page leads home.
  await service.script('GET /auth/config', { status: 200, body });
  await page.goto('/enterprise/knowledge');
  await expect.poll(() => addressOf(page)).toBe('/');
  await page.goto('/nowhere');
  await expect(page.getByRole('heading', { name: 'Page not found' })).toBeVisible();
  await page.getByRole('link', { name: 'Back to home' }).click();
  await expect(page).toHaveURL(service.address);
});

test('new users are redirected to the onboarding', async ({ page, service }) => {
  await service.signIn(page, 'new@example.com');
  await page.goto('/profile');
  await expect(page).toHaveURL(/\/onboarding$/);
  expect(await page.evaluate(() => history.state.usr.returnTo)).toBe('/profile');
});

test('a page whose script was removed by a deployment reloads once, then shows an error', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // Counts loaded documents. The expected 2 are the visit itself and one automatic reload: 1 would
  // mean no reload, and more would mean that it repeats.
  let visits = 0;
  page.on('domcontentloaded', () => (visits += 1));
  const takeAway = () =>
    page.route('**/assets/FeedbackPage-*.js', (route) => route.fulfill({ status: 404 }));
  await takeAway();
  await page.goto('/feedback');
  const failure = page.getByRole('heading', { name: 'This page couldn’t be loaded' });
  await expect(failure).toBeVisible();
  expect(visits).toBe(2);

  await page.unrouteAll();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByRole('heading', { name: 'Feedback' })).toBeVisible();

  // Remove the script again, like the next deployment. Leave the page first, because the reload from the button may
  // still be running.
  await page.goto('about:blank');
  await takeAway();
  // Reset only after leaving for the empty page, which also counts as a visit. Expecting 2 again
  // shows that the successful load in between has made another automatic reload possible. If the
  // first one were still remembered, the count would stay at 1.
  visits = 0;
  await page.goto('/feedback');
  await expect(failure).toBeVisible();
  expect(visits).toBe(2);
});

test('a sign-in page that was open during a deployment still signs the user in', async ({
  page,
  service,
}) => {
  await page.goto('/login');
  const signIn = new SignInPage(page, service);
  await signIn.enterPassword();
  await untilFetchedAhead(page);
  // The password is entered before the deployment, so the click below runs in a page that still
  // belongs to the old files.
  await deploy(page);
  await signIn.button('signIn').click();
  await expect(page.locator('#vl-main')).toBeVisible();
});

test('typed text survives a deployment until the user reloads the page', async ({ page }) => {
  await page.goto('/login');
  const field = page.getByRole('textbox').first();
  await field.fill('sam@example.com');
  await deploy(page);
  // Choosing a language is the action that meets the deployment. The page must then ask the user
  // to copy the text instead of reloading by itself.
  await page.getByRole('button', { name: 'Language: English' }).click();
  await expect(page.getByText('Copy what you haven’t saved')).toBeVisible();
  await expect(field).toHaveValue('sam@example.com');
  await page.getByRole('button', { name: 'Reload' }).click();
  // The empty field shows that the page was really loaded anew.
  await expect(field).toHaveValue('');
});

test('a language can still be chosen after a deployment has removed its old file', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await expect(page.locator('#vl-main')).toBeVisible();
  await untilFetchedAhead(page);
  await deploy(page);
  await page.getByRole('button', { name: 'Personal settings' }).click();
  await page.getByRole('menuitem', { name: /^Language/ }).click();
  await page.getByRole('menuitemradio', { name: 'Français' }).click();
  // Without `exact`, the name “Profil” would also match the English link “Profile”, and the test
  // would pass before the language has changed.
  await expect(page.getByRole('link', { name: 'Profil', exact: true })).toBeVisible();
});

test('offline, a page that was never opened offers a link to the home page, and can be loaded when the network is back', async ({
  context,
  page,
  service,
}) => {
  await service.signIn(page);
  const profile = page.getByRole('link', { name: 'Profile' });
  await expect(profile).toBeVisible();
  // Only now, because signing in needs the network, and before the first visit to the profile, so
  // that its files are still missing.
  await context.setOffline(true);
  await profile.click();
  const offline = page.getByRole('button', { name: 'You’re offline', exact: true });
  await expect(offline).toBeDisabled();
  await page.getByRole('link', { name: 'Back to home' }).click();
  // A second attempt while still offline must lead to the same state and not to a broken page.
  await profile.click();
  await expect(offline).toBeDisabled();

  await context.setOffline(false);
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByRole('heading', { name: 'Profile' })).toBeVisible();
});

test("a page that can't load because the service is down keeps the user signed in, and can be loaded when the service is back", async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const profile = page.getByRole('link', { name: 'Profile' });
  await expect(profile).toBeVisible();
  await service.stop();
  await profile.click();
  const retry = page.getByRole('button', { name: 'Retry' });
  // This first retry has to fail, because the service is still stopped. It must show a message and
  // must not sign the user out.
  await retry.click();
  await expect(page.getByText('Check your network and try again.')).toBeVisible();

  await service.start();
  await retry.click();
  await expect(page.getByRole('heading', { name: 'Profile' })).toBeVisible();
});

test("a user whose session can't be renewed yet can try again, and stays signed in", async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // Set up after signing in, so that the failures meet the visit below.
  await service.script('POST /auth/refresh', { status: 503 }, 3);
  // The page also retries by itself. Hold that request until the button was pressed.
  await service.hold('POST /auth/refresh');
  await page.goto('/timeline');
  await expect(page.getByRole('alert')).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  // Released after the click, so the page's own retry can't remove the alert before the button has
  // been tried.
  await service.release();
  await expect(page.getByRole('alert')).toBeHidden();
  await expect(page).toHaveURL(/\/timeline$/);
});

test('in the desktop shell, only the main window refreshes the session', async ({
  page,
  service,
}) => {
  const refreshes = async () =>
    (await service.requests()).filter(({ path }) => path === '/auth/refresh').length;
  const openWindow = async (windowId: string) => {
    await page.addInitScript(
      (id) =>
        Object.assign(window, { appshell: { platform: 'desktop', os: 'linux', windowId: id } }),
      windowId,
    );
    // Forget the earlier requests. Otherwise the refresh from signing in would be added to that of
    // the new window, and the count would be 2.
    await service.reset();
    await page.goto('/download');
  };

  await service.signIn(page);
  // Wait for this refresh before opening the next window, or it could arrive after the reset and
  // be counted there.
  await expect.poll(refreshes).toBe(1);
  await openWindow('main');
  await expect(page).toHaveURL(service.address);
  await expect.poll(refreshes).toBe(1);

  await openWindow('transcript');
  // A poll for zero would pass at once, before the window had any time to send a request. So wait
  // until the network is idle, and count once.
  await page.waitForLoadState('networkidle');
  expect(await refreshes()).toBe(0);
});
