/*
 * Runs the client in simulated desktop, mobile and HarmonyOS hosts and checks both directions of
 * the exchange. Calls from the client are read from the list of host inputs, while answers and
 * events are supplied by the test. An answer has to be in place before the event that makes the
 * client ask for it. Releases and bundles come from scripted or intercepted responses, so an
 * update can be offered without a real one. The last journey instead imitates a desktop shell
 * through its user agent and its own paths.
 */
import type { Route } from '@playwright/test';
import { answerFromHost, emitFromHost, hostInputs, installHost } from './support/hosts.ts';
import { expect, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';

test('the desktop shell uses the language of the client, and returns to the client after a WeChat sign-in', async ({
  page,
}) => {
  await installHost(page, 'installDesktopShell', { os: 'win32' });
  // The sign-in page is answered with an empty response, so nothing is sent to the outside. The
  // popup still has the address from which the state is read.
  await page.context().route('https://open.weixin.qq.com/**', (route) => route.fulfill());
  await page.goto('/login');
  await page.getByRole('button', { name: 'Language' }).click();
  await page.getByRole('menuitemradio', { name: 'Français' }).click();
  // Labels may have been set before in another language, so the latest call is the one that
  // counts.
  await expect
    .poll(async () => (await hostInputs(page, 'SystemShell.setMenuLabels')).at(-1))
    .toMatchObject({ labels: { about: 'À propos de Vorlane' } });

  await page.getByRole('checkbox').check();
  const browser = page.waitForEvent('popup');
  await page.getByRole('button', { name: /WeChat/ }).click();
  // The state was made by the client for this sign-in. The link back carries the same value, so
  // that the client can match the answer to its request.
  const state = new URL((await browser).url()).searchParams.get('state');
  const links = { urls: [`vorlane://wechat?code=someone&state=${state}`] };
  await answerFromHost(page, 'App.takeUrls', links);
  // The event carries no address itself; it makes the client fetch the links prepared above.
  await emitFromHost(page, 'App', 'url');
  await expect(page.getByRole('heading', { name: 'Une dernière étape' })).toBeVisible();
});

test('the desktop shell has a tray icon for signed-in users, and announces a new release', async ({
  page,
  service,
}) => {
  await installHost(page, 'installDesktopShell', { os: 'win32', arch: 'x64', appVersion: '2.4.0' });
  const release = { platform: 'windows-x64', version: '2.5.0', url: '/files/Vorlane.exe' };
  // Gives the latest state of the tray, or undefined while the client has not set it. Polling
  // bridges that time.
  const tray = async () => (await hostInputs(page, 'SystemShell.setTray')).at(-1);
  // The shell's texts must be right even if they load later than the code.
  const delay = async (route: Route) => {
    await page.waitForTimeout(1500);
    await route.continue();
  };
  await page.route('/assets/en-*', delay, { times: 1 });
  // The sign-in page also checks for releases. Wait for this check, so that only the next page finds the new release.
  const check = page.waitForResponse(/\/app\/releases\/latest/);
  await page.goto('/login');
  await check;
  await expect.poll(tray).toEqual({ visible: false });
  const menu = { labels: expect.objectContaining({ about: 'About Vorlane' }) };
  await expect.poll(() => hostInputs(page, 'SystemShell.setMenuLabels')).toContainEqual(menu);
  // Version 2.5.0 is newer than the 2.4.0 given to the host, which is what makes the dialog appear
  // after signing in.
  await service.script('GET /app/releases/latest', { status: 200, body: release }, 5);
  await service.signIn(page);

  const prompt = page.getByRole('dialog', { name: 'Update available' });
  await expect(prompt.getByText('v2.5.0')).toBeVisible();
  const download = prompt.getByRole('link', { name: 'Download update' });
  // The release names a path without a host, so the client has to complete it with the address of
  // the service.
  await expect(download).toHaveAttribute('href', `${service.address}/files/Vorlane.exe`);
  await prompt.getByRole('button', { name: 'Later' }).last().click();
  await expect(prompt).toBeHidden();

  await page.goto('/timeline');
  await expect.poll(tray).toMatchObject({ visible: true });
  // The recording page is not open at this point. The tray item must therefore both navigate there
  // and bring the window to the front.
  await emitFromHost(page, 'SystemShell', 'trayItem', { id: 'start-recording' });
  await expect(page).toHaveURL(`${service.address}/`);
  await expect.poll(() => hostInputs(page, 'SystemShell.mainWindow')).toEqual([{ action: 'show' }]);
});

test('the mobile shell can change to a newer client, and opens the page of a link', async ({
  page,
  service,
}) => {
  const version = '99.0';
  await page.setViewportSize({ width: 390, height: 844 });
  await installHost(page, 'installMobileShell');
  await page.route('**/releases/latest?platform=android-webbundle', (route) =>
    route.fulfill({ json: { version, url: '/client.zip' } }),
  );
  // Two characters repeated 32 times give 64 hexadecimal digits, the length of a SHA-256 checksum.
  await page.route('**/client.zip.sha256', (route) => route.fulfill({ body: 'ab'.repeat(32) }));
  await service.signIn(page);

  const update = page.getByRole('status').filter({ hasText: `Version ${version} is ready` });
  // The page must begin below the notice.
  const title = page.getByRole('main').getByRole('heading').first();
  await expect(async () => {
    // The box is null while the notice is not shown. Reading from it then throws, and the
    // surrounding attempt is repeated. With a notice at 0 that is 60 high, the title must begin
    // below 60.
    const notice = (await update.boundingBox())!;
    expect((await title.boundingBox())!.y).toBeGreaterThan(notice.y + notice.height);
  }).toPass();
  await update.getByRole('button', { name: 'Update now' }).click();
  await expect
    .poll(() => hostInputs(page, 'WebBundleUpdater.activate'))
    .toEqual([{ path: `/bundles/${version}`, version }]);
  await expect.poll(() => hostInputs(page, 'WebBundleUpdater.notifyReady')).toHaveLength(1);

  const links = [{ kind: 'link', value: 'vorlane://timeline' }];
  // Prepare the links first, because the event only announces that some are pending.
  await answerFromHost(page, 'AppControl.takePendingLinks', { links });
  await emitFromHost(page, 'AppControl', 'appLinkPending');
  await expect(page).toHaveURL(/\/timeline$/);
});

test('a registration and a note can continue after the system has closed the mobile application', async ({
  page,
  context,
  service,
}) => {
  await installHost(page, 'installMobileShell');
  const signIn = new SignInPage(page, service);
  await page.goto('/login');
  await signIn.button('emailOrPhoneRegister').click();
  await signIn.proveContact('ada@example.com');
  await page.close();

  // A new page in the same context shares the storage of the closed one, as a restarted
  // application would. The simulated host belongs to a page and has to be installed again.
  const second = await context.newPage();
  await installHost(second, 'installMobileShell');
  await second.goto('/login');
  // The registration resumes at the step for the code, without the contact being entered again.
  await expect(new SignInPage(second, service).field('code')).toBeVisible();
  await service.signIn(second);
  const note = second.getByRole('region', { name: 'Quick note' });
  await note.getByRole('button').click();
  await note.getByRole('textbox', { name: 'Quick note' }).pressSequentially('On the board');
  const photo = { name: 'board.png', mimeType: 'image/png', buffer: Buffer.from('a board') };
  await note.locator('input[type=file]').setInputFiles(photo);
  await expect(note.getByText('board.png')).toBeVisible();
  await second.close();

  const third = await context.newPage();
  await installHost(third, 'installMobileShell');
  await third.goto(service.address);
  await expect(third.getByRole('textbox', { name: 'Quick note' })).toHaveText('On the board');
  // The text of the note is restored but the attached file is not. The check comes after the text
  // has appeared, as the name would also be absent from a page that is still loading.
  await expect(third.getByText('board.png')).toBeHidden();
});

test('a client that crashes at its start is not reported as working', async ({ page }) => {
  await installHost(page, 'installMobileShell');
  const crash = page.getByRole('heading', { name: 'Something went wrong' });
  // This module replaces the real one and throws as soon as its component is rendered, which
  // brings up the error page.
  const body = 'export const NativeBackHandling = () => { throw new Error("broken"); }';
  await page.route('**/assets/nativeBack-*.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body }),
  );
  // Load the code that would report a working client only after the crash.
  await page.route('**/assets/webBundle-*.js', async (route) => {
    await crash.waitFor();
    await route.continue();
  });
  await page.goto('/');
  await expect(crash).toBeVisible();
  // The delayed code gets its chance to load and run before the list is read. An empty list would
  // otherwise prove nothing.
  await page.waitForLoadState('networkidle');
  expect(await hostInputs(page, 'WebBundleUpdater.notifyReady')).toEqual([]);
});

for (const generation of ['appshell', 'legacy'] as const)
  test(`in the ${generation} HarmonyOS host, the download page redirects to the home page`, async ({
    page,
    service,
  }) => {
    await installHost(page, 'installHarmonyHost', { generation });
    await service.signIn(page);
    await page.goto('/download');
    await expect(page).toHaveURL(`${service.address}/`);
  });

test('the desktop shell applies a newer client by loading a new page', async ({
  openDevice,
  service,
}) => {
  // No host is installed here. The user agent tells the client that it runs in the desktop shell,
  // and the route below answers its requests to the shell.
  const page = await openDevice({ userAgent: 'Chrome/130 VorlaneDesktop/2.0', locale: 'en-US' });
  const applied: string[] = [];
  await page.route('**/__vorlane/*', async (route) => {
    // The last part of the address names the request: a path ending in
    // /__vorlane/web-bundle-status gives web-bundle-status.
    const [asked] = route.request().url().split('/').slice(-1);
    if (asked === 'web-bundle-status')
      return route.fulfill({ json: { pending: { version: '99.0' } } });
    if (asked === 'web-bundle-apply') applied.push(page.url());
    return route.fulfill({ json: {} });
  });
  await service.signIn(page);
  // Wait from before the click, so that the load event it causes cannot be missed.
  const next = page.waitForEvent('load');
  await page.getByRole('status').filter({ hasText: '99.0' }).getByRole('button').first().click();
  await next;
  expect(applied).toHaveLength(1);
});
