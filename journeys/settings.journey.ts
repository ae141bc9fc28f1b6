/*
 * Changes settings in the page and checks that they take effect, are stored, and reach other
 * windows, devices and the service. Most tests sign in, open a section and act through its
 * controls; those about a native shell install the host before the first page loads. Scripted
 * failures, offline phases and direct calls to the API create the states that the page must
 * handle.
 */
import { answerFromHost, installHost } from './support/hosts.ts';
import { expect, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';

test('the chosen theme and language apply from the first frame', async ({ page, service }) => {
  await service.signIn(page);
  await page.goto('/settings/appearance');
  await page.getByRole('button', { name: 'Velisse' }).click();
  await page.getByRole('button', { name: 'Dark' }).click();
  await page.getByRole('button', { name: 'Language: English' }).click();
  await page.getByRole('menuitemradio', { name: 'Français' }).click();
  // The French label proves the language, and its pressed state the theme mode.
  await expect(page.getByRole('button', { name: 'Sombre', pressed: true })).toBeVisible();

  // Block the application's scripts, so that only the inline script of `index.html` can set the background.
  await page.route('**/assets/*.js', (route) => route.abort());
  await page.reload();
  // With the scripts blocked nothing is rendered, so this colour must come from the stored choice.
  await expect(page.locator('body')).toHaveCSS('background-color', 'rgb(18, 12, 44)');
  // The language can be checked only with the application running, so its scripts are let through
  // again.
  await page.unroute('**/assets/*.js');
  await page.reload();
  await expect(page.getByRole('button', { name: 'Sombre', pressed: true })).toBeVisible();
});

test('a new name and a new picture appear everywhere', async ({ page, service }) => {
  await service.signIn(page);
  await page.goto('/settings');
  await page.getByRole('button', { name: 'Edit name' }).click();
  const name = page.getByRole('textbox', { name: 'Name' });
  await name.fill('Samira');
  await service.script('PATCH /users/me', { status: 503 });
  await name.press('Enter');
  await expect(page.getByText('Couldn’t save')).toBeVisible();
  // Only one failure was scripted, so pressing Enter again saves. This also requires that the
  // field stayed open with its text.
  await name.press('Enter');
  const sidebar = page.getByRole('complementary');
  await expect(sidebar.getByText('Samira')).toBeVisible();

  // Listen for the chooser before the click that opens it, or the event could be missed.
  const choosing = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Change picture' }).click();
  // A screenshot provides a real PNG, so the test needs no image file.
  const picture = { name: 'me.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await (await choosing).setFiles(picture);
  const dialog = page.getByRole('dialog', { name: 'Crop picture' });
  // The picture starts at the smallest zoom, so it can't be made smaller. One step then leads to
  // 1.1.
  await expect(dialog.getByRole('button', { name: 'Zoom out' })).toBeDisabled();
  await dialog.getByRole('button', { name: 'Zoom in' }).click();
  await expect(dialog.getByRole('slider', { name: 'Zoom' })).toHaveValue('1.1');
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect(dialog).toBeHidden();
  const sides = (image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight];
  // The natural size is that of the saved file, not of the small image on the page: the crop must
  // be a square of 512 pixels. It is 0 until the image has loaded, hence the poll.
  await expect.poll(() => sidebar.locator('img').evaluate(sides)).toEqual([512, 512]);
});

test('a dialog closes when the user leaves its section, and keeps its text', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/settings/about');
  await page.getByRole('link', { name: 'Account and security' }).click();
  const edit = page.getByRole('button', { name: 'Edit name' });
  const name = page.getByRole('textbox', { name: 'Name' });
  await edit.click();
  await name.fill('Samira');
  // Leaving by the browser's history, without closing the dialog, is the case to test. The text
  // must survive although the dialog doesn't.
  await page.goBack();
  await expect(page.getByText('See what Vorlane can do')).toBeVisible();
  await expect(name).toBeHidden();
  await page.goForward();
  await edit.click();
  await expect(name).toHaveValue('Samira');
});

test('changes from another device appear here, and are kept when the user changes their name', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await expect(page.getByRole('complementary').getByText('Sam')).toBeVisible();
  const phone = '13800000009';
  // A second session of the same account acts as the other device. Its changes go straight to the
  // service, so the page isn't told of them.
  const { accessToken } = await service.newSession();
  await service.post('/auth/sms-code', { phone });
  const { code } = (await service.codes())[0]!;
  await service.post('/auth/phone/bind', { phone, code }, accessToken);
  await page.getByRole('button', { name: 'Personal settings' }).click();
  await page.getByRole('menuitem', { name: 'Settings', exact: true }).click();
  // The number is linked after the page has loaded the account, so opening the settings must fetch
  // it again.
  await expect(page.getByRole('main').getByText(phone)).toBeVisible();

  // Calls the service as the other device. Without a body, `JSON.stringify` returns undefined, so
  // a GET request is sent without one.
  const own = async (method: string, body?: object) => {
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${accessToken}` };
    const request = { method, headers, body: JSON.stringify(body) };
    return (await fetch(`${service.address}/api/v1/users/me`, request)).json();
  };
  await own('PATCH', { declared_profile: { displayName: 'Samuel' } });
  // The clock of the page is moved ahead by a minute, so that the account it has loaded counts as
  // old when the window gets the focus. Without this, the page could keep what it has.
  await page.evaluate(() => {
    const aMinuteLater = Date.now() + 60_000;
    Date.now = () => aMinuteLater;
    window.dispatchEvent(new Event('focus'));
  });
  await expect(page.getByRole('complementary').getByText('Samuel')).toBeVisible();

  // No focus event follows this change, so the page may not know the occupation when it saves the
  // name. A save that sent back its old copy of the profile would erase it.
  await own('PATCH', { declared_profile: { displayName: 'Samuel', occupation: 'Carpenter' } });
  await page.getByRole('button', { name: 'Edit name' }).click();
  await page.getByRole('textbox', { name: 'Name' }).fill('Samira');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('complementary').getByText('Samira')).toBeVisible();
  const changed = { displayName: 'Samira', occupation: 'Carpenter' };
  // Changes are sent as `declared_profile`, but the answer names it `declaredProfile`.
  expect(await own('GET')).toMatchObject({ declaredProfile: changed });
});

test('an email address can be linked with a code that was sent before a reload', async ({
  page,
  service,
}) => {
  const phone = '13800000009';
  // Signing in by phone creates an account without an email address, so that there is one to link.
  await service.post('/auth/sms-code', { phone });
  const { code } = (await service.codes())[0]!;
  const { tokens } = await service.post('/auth/sms-login', { phone, code });
  await service.completeOnboarding(tokens);
  await service.open(page, tokens);
  await page.goto('/settings/account');
  const sheet = page.getByRole('dialog', { name: 'Link an email address' });
  // Used before and after the reload, because the reload closes the sheet. The same address is
  // entered both times, as the code was sent to it.
  const open = async () => {
    await page.getByRole('button', { name: 'Link an email address' }).click();
    await sheet.getByRole('textbox', { name: 'Email address' }).fill('ada@example.com');
  };
  await open();
  await sheet.getByRole('button', { name: 'Send code' }).click();
  // The offer to resend shows that the code was sent. Reloading earlier could interrupt the
  // request.
  await expect(sheet.getByRole('button', { name: /^Resend/ })).toBeVisible();
  await page.reload();
  await open();
  // The list also contains the code of the phone sign-in, so the newest one is taken.
  await sheet.getByLabel('Verification code').fill((await service.codes()).at(-1)!.code);
  await sheet.getByLabel('Password', { exact: true }).fill('first-pass-1');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('main').getByText('ada@example.com')).toBeVisible();
  // The page has to remember across the reload that a code was sent, but must not keep the address
  // in readable form.
  expect(await page.evaluate(() => JSON.stringify(sessionStorage))).not.toContain('ada@');
});

test("an account that can't be loaded is not shown as one without sign-in methods", async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await expect(page.getByRole('button', { name: 'Personal settings' })).toBeVisible();
  // Answers are used in the order in which they were scripted: the failure first, then the held
  // ones.
  await service.script('GET /users/me', { status: 500 });
  // The page also retries by itself. Hold these requests until the button was pressed.
  await service.script('GET /users/me', { held: true }, 20);
  await page.goto('/settings');
  const retry = page.getByRole('main').getByRole('button', { name: 'Try again' });
  await expect(retry).toBeVisible();
  // A failed request says nothing about the sign-in methods, so the page must not claim that one
  // is missing.
  await expect(page.getByText('Not linked')).toBeHidden();
  await retry.click();
  await service.release();
  await expect(page.getByRole('main').getByText('sam@example.com')).toBeVisible();
});

test('a new summary length is saved only after a confirmation', async ({
  context,
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/settings/recording');
  const edit = page.getByRole('button', { name: 'Edit' });
  await expect(edit).toBeVisible();
  // The sheet must open and accept a choice without a network. The connection is back before
  // anything is saved.
  await context.setOffline(true);
  await edit.click();
  const sheet = page.getByRole('dialog', { name: 'Summary length', exact: true });
  await sheet.getByText('Detailed').click();
  await context.setOffline(false);
  // Reads the stored choice directly. It is null as long as none has been saved.
  const stored = () => page.evaluate(() => localStorage.getItem('vorlane.summary-detail-level'));
  await sheet.getByRole('button', { name: 'Save' }).click();
  const question = page.getByRole('dialog', { name: 'Change the summary length?' });
  await question.getByRole('button', { name: 'Cancel' }).click();
  // Cancelling closes the question but not the sheet: the new choice is still selected there, and
  // nothing is stored.
  await expect(sheet.getByRole('radio', { name: 'Detailed' })).toBeChecked();
  expect(await stored()).toBeNull();

  const otherWindow = await context.newPage();
  await otherWindow.goto('/settings/recording');
  // A window opened after the cancelled attempt must still show the old length. It is not reloaded
  // later, so the new one has to reach it through the shared storage.
  await expect(otherWindow.getByText('Standard', { exact: true })).toBeVisible();
  await sheet.getByRole('button', { name: 'Save' }).click();
  await question.getByRole('button', { name: 'Save' }).click();
  await expect(sheet).toBeHidden();
  expect(await stored()).toBe('detailed');
  await expect(otherWindow.getByText('Detailed', { exact: true })).toBeVisible();
});

test('the desktop shell shows the folder for recordings, and can change it', async ({
  page,
  service,
}) => {
  await installHost(page, 'installDesktopShell');
  await service.signIn(page);
  await page.goto('/settings/recording');
  await expect(page.getByText('/recordings')).toBeVisible();
  const change = page.getByRole('button', { name: 'Change', exact: true });
  // The host's answer must be set before the click that asks for it. It is replaced before the
  // second click.
  await answerFromHost(page, 'RecordingLocalFile.chooseDirectory', { directory: '' });
  await change.click();
  await expect(page.getByText('The folder wasn’t changed')).toBeVisible();
  await answerFromHost(page, 'RecordingLocalFile.chooseDirectory', { directory: '/elsewhere' });
  await change.click();
  await expect(page.getByText('/elsewhere')).toBeVisible();
});

test('on a tablet in the mobile shell, each section of the settings links to the others', async ({
  page,
  service,
}) => {
  // The size is set before the page loads, so the layout is that of a tablet from the start.
  await page.setViewportSize({ width: 820, height: 1100 });
  await installHost(page, 'installMobileShell', { build: { target: 'shell' } });
  await service.signIn(page);
  await page.goto('/settings/appearance');
  await page.getByRole('link', { name: 'About', exact: true }).click();
  await expect(page.getByRole('button', { name: 'Check for updates' })).toBeVisible();
});

test('deleting an account signs the user out and removes its data from the device', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const ofAccount = 'vorlane.moments-to-sum-up.1';
  // Puts an entry of the account on the device, so that its removal can be observed below.
  await page.evaluate((key) => localStorage.setItem(key, '[1]'), ofAccount);
  await page.goto('/settings/account');
  await page.getByRole('button', { name: 'Delete account' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('button', { name: 'I understand' }).click();
  // The trailing space makes the text differ from the required one, and the button must stay
  // disabled.
  await dialog.getByRole('textbox').fill('Delete account ');
  await expect(dialog.getByRole('button', { name: 'Continue' })).toBeDisabled();
  await dialog.getByRole('textbox').fill('Delete account');
  await dialog.getByRole('button', { name: 'Continue' }).click();
  await dialog.getByRole('button', { name: 'Delete account' }).click();

  await expect(page).toHaveURL(/\/login$/);
  await expect(page.getByText('Your account has been deleted')).toBeVisible();
  await expect.poll(() => page.evaluate((key) => localStorage.getItem(key), ofAccount)).toBeNull();
  // Opening the start page afresh shows that no session is left, not merely that the address has
  // changed.
  await page.goto('/');
  await expect(page).toHaveURL(/\/login$/);
  // The next user must not start on the page on which the account was deleted.
  const other = 'new@example.com';
  // The second account must exist and have finished its onboarding, so that its sign-in leads
  // straight to the application.
  await service.completeOnboarding(await service.newSession(other));
  await new SignInPage(page, service).signIn(other);
  await expect(page).toHaveURL(`${service.address}/`);
});
