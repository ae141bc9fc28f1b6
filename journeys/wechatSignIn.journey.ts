/*
 * Tests the ways into an account besides a plain password: WeChat, Apple, the mini program, a
 * command-line tool, and an email address or password added later. WeChat's web page is replaced
 * by routes, and the apps' native side by host doubles, so each test decides how the other side
 * answers. Such an answer must be set up before the click that asks for it. Many tests finally
 * look at the requests that the service received, because a page alone doesn't show that a call
 * was left out. The helpers for new accounts are shared by the last two tests.
 */
import { createHash } from 'node:crypto';
import type { Page } from '@playwright/test';
import type { HostDouble } from '../src/hosts/doubles/plugins.ts';
import { answerFromHost, hostInputs, installHost, miniProgramPages } from './support/hosts.ts';
import { expect, forgetSession, type JourneyService, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';
import { agreeAtWechat, linkWechat, refuseAtWechat } from './support/wechat.ts';

const agree = (page: Page) => page.getByRole('checkbox', { name: /I confirm/ }).check();

test('a user can link WeChat in the settings, and sign in with it later', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/settings/account');
  const link = page.getByRole('button', { name: 'Link WeChat' });

  // `window.open` returns null when a browser blocks a popup. The replacement puts the real
  // function back at its first call, so only the next click is blocked.
  await page.evaluate(() => {
    const { open } = window;
    window.open = () => {
      window.open = open;
      return null;
    };
  });
  await link.click();
  await expect(page.getByText('Your browser blocked the WeChat window')).toBeVisible();

  // WeChat's page is answered with an empty one, so the popup stays open until the test closes it
  // like a user who gives up.
  await page.context().route('https://open.weixin.qq.com/**', (route) => route.fulfill());
  // The wait starts before the click, because a popup that opens earlier than the wait would be
  // missed.
  const opening = page.waitForEvent('popup');
  await link.click();
  const abandoned = await opening;
  // Chromium may never close a window that is still loading its first page.
  await abandoned.waitForURL(/open\.weixin\.qq\.com/);
  await abandoned.close();
  await expect(link).toBeEnabled();

  // Playwright tries the route added last first, so this one takes over from the empty page
  // without removing it.
  await refuseAtWechat(page);
  const refused = page.waitForEvent('popup');
  await link.click();
  // The popup closes by itself after WeChat's answer, at a moment the test can't know, so its
  // state is polled.
  await expect.poll(async () => (await refused).isClosed()).toBe(true);
  await expect(link).toBeEnabled();

  await agreeAtWechat(page, 'friend');
  await service.reset();
  const popup = page.waitForEvent('popup');
  await link.click();
  await expect(page.getByText('WeChat linked')).toBeVisible();
  await expect(link).toBeHidden();
  await expect.poll(async () => (await popup).isClosed()).toBe(true);
  // The popup must not refresh the session, because the new tokens would be lost if it closed before storing them.
  expect((await service.requests()).map(({ path }) => path)).not.toContain('/auth/refresh');

  await forgetSession(page);
  await page.goto('/timeline');
  await agree(page);
  await refuseAtWechat(page);
  const signIn = page.getByRole('button', { name: 'Sign in with WeChat' });
  await signIn.click();
  // The box was checked before the click, so an unchecked box shows that the refusal has led back
  // to the sign-in page. Without this wait, the next `agree` could act on the page that is being
  // left.
  await expect(page.getByRole('checkbox', { name: /I confirm/ })).not.toBeChecked();
  await agreeAtWechat(page, 'friend');
  await agree(page);
  // Only the first attempt is turned down. The second click below gets through with the same
  // person.
  await service.script('POST /auth/oauth/login', { status: 401 });
  await signIn.click();
  await expect(page.getByText('WeChat sign-in wasn’t completed')).toBeVisible();
  await agree(page);
  await signIn.click();
  // The visitor first asked for /timeline, and this target must outlast a refusal, a failed
  // attempt and several trips to WeChat.
  await expect(page).toHaveURL(/\/timeline$/);
});

test("a response from WeChat that this browser has not requested doesn't sign in the visitor", async ({
  page,
  service,
}) => {
  // This browser hasn't begun a sign-in, so it can't know the state in this address.
  await page.goto('/auth/callback?code=foreign&state=web00');
  await expect(page.getByText('This WeChat sign-in has expired')).toBeVisible();
  await expect(page).toHaveURL(/\/login$/);
  // The error message isn't enough: the foreign code must not even be sent to the service.
  expect((await service.requests()).map(({ path }) => path)).not.toContain('/auth/oauth/login');
  // A popup would close here. This tab can't, because no script has opened it, so it must show another page.
  await page.goto('/auth/callback?code=foreign&state=popup00');
  await expect(page).toHaveURL(/\/login/);
});

test('in the mobile shell, a new WeChat user can go back and sign in with a known account instead', async ({
  page,
  service,
}) => {
  // The account is linked before the page opens, but the shell's first answer is for somebody
  // else, which leads to the step for new users.
  await linkWechat(service, 'friend');
  await installHost(page, 'installMobileShell');
  await page.goto('/timeline');
  await agree(page);
  const signIn = page.getByRole('button', { name: 'Sign in with WeChat' });
  await signIn.click();
  await expect(page.getByRole('heading', { name: 'One last step' })).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).click();
  // From here on WeChat names the linked person, so the same button leads straight to the
  // timeline.
  await answerFromHost(page, 'WechatAuth.authorize', { code: 'friend' });
  await signIn.click();
  await expect(page).toHaveURL(/\/timeline$/);
});

test("if WeChat doesn't respond, the user can sign in with a password, and a late response is ignored", async ({
  page,
  service,
}) => {
  await installHost(page, 'installMobileShell');
  await page.goto('/timeline');
  await page.evaluate(() => {
    const { hostDouble } = window as unknown as { hostDouble: HostDouble };
    // The promise stays open until the test sends a `late` event to the window, so the test
    // chooses the moment of WeChat's answer.
    const late = new Promise((resolve) => {
      addEventListener('late', () => resolve({ code: 'friend' }), { once: true });
    });
    hostDouble.answer('WechatAuth.authorize', late);
  });
  await agree(page);
  await page.getByRole('button', { name: 'Sign in with WeChat' }).click();
  // Waits until the shell has been asked, so that the sign-in with a password begins while
  // WeChat's answer is still due.
  await expect.poll(() => hostInputs(page, 'WechatAuth.authorize')).toHaveLength(1);
  const signIn = new SignInPage(page, service);
  await signIn.signIn('sam@example.com', 'a wrong password');
  // The pattern accepts any description that isn't empty. It shows that the wrong password was
  // refused and the visitor is still on the sign-in page when the late answer arrives.
  await expect(signIn.field('password')).toHaveAccessibleDescription(/./);
  await page.evaluate(() => dispatchEvent(new Event('late')));
  // Without arguments, this uses the sample account and its right password.
  await signIn.signIn();
  await expect(page).toHaveURL(/\/timeline$/);
  // Reaching the timeline doesn't tell which way was used. The missing request proves that the
  // late code was dropped.
  expect((await service.requests()).map(({ path }) => path)).not.toContain('/auth/oauth/login');
});

test('a new user can try several invite codes, but is asked by Apple only once', async ({
  page,
  service,
}) => {
  await installHost(page, 'installMobileShell', { platform: 'ios' });
  await page.goto('/login');
  // The first attempt to complete the sign-up is refused for lack of an invite code, which makes
  // the page show the field.
  await service.script('POST /auth/oauth/complete', {
    status: 400,
    body: { code: 'AUTH_INVITE_CODE_REQUIRED' },
  });
  await agree(page);
  const signIn = page.getByRole('button', { name: 'Sign in with Apple' });
  await signIn.click();
  const inviteCode = page.getByLabel('Invite code');
  await expect(inviteCode).toBeFocused();
  await inviteCode.fill('guess');
  await signIn.click();
  await expect(inviteCode).toHaveAccessibleDescription(/^This invite code isn’t valid/);
  await inviteCode.fill('welcome');
  await inviteCode.press('Enter');
  await expect(page).toHaveURL(/\/onboarding$/);
  // There were three attempts, two by click and one by Enter, so the page must have kept the
  // result of the first authorization.
  expect(await hostInputs(page, 'AppleSignIn.authorize')).toHaveLength(1);
});

test('an Apple ID can be linked and unlinked, unless it belongs to another account', async ({
  page,
  service,
}) => {
  const credential = { authorization_code: { code: 'apple-code' } };
  // Another account is created with this Apple ID first, so that the first attempt to link it in
  // the settings meets an existing owner.
  const { onboarding } = await service.post('/auth/oauth/login', { provider: 'apple', credential });
  await service.post('/auth/oauth/complete', { ticket: onboarding.ticket });

  await installHost(page, 'installMobileShell', { platform: 'ios' });
  await service.signIn(page);
  await page.goto('/settings/account');
  const link = page.getByRole('button', { name: 'Sign in with Apple' });
  await link.click();
  await expect(page.getByText('already linked to another account')).toBeVisible();
  // The new code stands for an Apple ID that has no account yet, so linking succeeds this time.
  await answerFromHost(page, 'AppleSignIn.authorize', { code: 'own' });
  await link.click();
  await page.getByRole('button', { name: 'Unlink Apple ID' }).click();
  // The button that opens the dialog has the same name as the one that confirms, so the search is
  // limited to the dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Unlink Apple ID' }).click();
  await expect(page.getByText('Apple ID unlinked')).toBeVisible();
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(link).toBeEnabled();
});

test('the mini program signs a visitor in on its own page, with a code that works only once', async ({
  page,
  service,
}) => {
  await installHost(page, 'installMiniProgram');
  await page.goto('/timeline');
  await agree(page);
  await page.getByRole('button', { name: 'Sign in with your phone number' }).click();
  await expect.poll(() => miniProgramPages(page)).toHaveLength(1);
  const [opened] = await miniProgramPages(page);
  expect(opened).toMatch(/^\/pages\/login\/index\?/);
  // The mini program is given only a path, and `URL` needs a base to parse it. Only the parameters
  // are used.
  const asked = new URL(opened!, service.address).searchParams;

  // The test now plays the mini program's page: it trades the phone code and the challenge it was
  // given for a login code.
  const { loginCode } = await service.post('/auth/wechat/miniprogram/login', {
    phone_code: 'visitor',
    code_challenge: asked.get('challenge'),
  });
  // The code stands after the `#`, a part of the address that browsers don't send to the server.
  // The state must be the one that the page handed out.
  const answer = `/auth/miniprogram#code=${loginCode}&state=${asked.get('state')}`;
  await page.goto(answer);
  await expect(page).toHaveURL(/\/onboarding$/);

  await forgetSession(page);
  // The same address is opened again after its code was used, so this visit must end at the
  // sign-in page.
  await page.goto(answer);
  await expect(page.getByText('The sign-in wasn’t completed')).toBeVisible();
  await expect(page).toHaveURL(/\/login$/);
});

test('a command-line tool gets a session of the user who allows its request', async ({
  page,
  service,
}) => {
  const answers: URLSearchParams[] = [];
  // Stands in for the tool, which would listen on this port, and records what the browser brings
  // back.
  await page.route('http://127.0.0.1:8123/callback*', (route) => {
    answers.push(new URL(route.request().url()).searchParams);
    return route.fulfill({ body: 'You can close this window.' });
  });
  const verifier = 'only the tool knows this';
  // The tool shows only the SHA-256 hash of its secret at first. The secret itself is sent with
  // the exchange below, where the service can compare the two.
  const challenge = createHash('sha256').update(verifier).digest('base64url');
  // The first request for a ticket fails, so the user has to press Retry after allowing the
  // sign-in.
  await service.script('POST /auth/cli/tickets', { status: 503 });

  await page.goto(`/auth/cli?code_challenge=${challenge}&state=asked&port=8123`);
  await new SignInPage(page, service).enterPassword();
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await expect(page.getByText('127.0.0.1:8123')).toBeVisible();
  // Signing in must not count as consent: nothing is requested for the tool until the user allows
  // it.
  expect((await service.requests()).filter(({ path }) => path.startsWith('/auth/cli'))).toEqual([]);
  await page.getByRole('button', { name: 'Allow sign-in' }).click();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByText('You can close this window.')).toBeVisible();

  // Comparing the whole list also proves that the tool was called only once, in spite of the
  // retry.
  expect(answers.map((answer) => answer.get('state'))).toEqual(['asked']);
  const ticket = answers[0]!.get('ticket');
  const { tokens } = await service.post('/auth/cli/tickets:exchange', {
    ticket,
    code_verifier: verifier,
  });
  expect(tokens.accessToken).toBeTruthy();
});

/** Returns the newest verification code that was sent to this contact. */
async function codeFor(service: JourneyService, contact: string): Promise<string> {
  // The code may arrive a little after the request, so a missing one is waited for.
  await expect.poll(async () => (await service.codes()).map(({ to }) => to)).toContain(contact);
  return (await service.codes()).findLast(({ to }) => to === contact)!.code;
}

/** Signs up with only a phone number, and opens the settings of the new account. */
async function openNewAccount(page: Page, service: JourneyService): Promise<void> {
  // An account made by phone has neither an email address nor a password, so the settings offer to
  // add both.
  const phone = '13800000002';
  await service.post('/auth/sms-code', { phone });
  const code = await codeFor(service, phone);
  const { tokens } = await service.post('/auth/sms-login', { phone, code });
  await service.completeOnboarding(tokens);
  await service.open(page, tokens);
  await page.goto('/settings/account');
}

test('an email address is linked after its code was confirmed, together with a first password', async ({
  page,
  service,
}) => {
  const email = 'kim@example.com';
  await openNewAccount(page, service);
  await page.getByRole('button', { name: 'Link an email address' }).click();
  const sheet = page.getByRole('dialog');
  const link = sheet.getByRole('button', { name: 'Link', exact: true });
  const typedCode = sheet.getByLabel('Verification code');
  await sheet.getByLabel('Email address').fill(email);
  await sheet.getByRole('button', { name: 'Send code' }).click();
  const code = await codeFor(service, email);
  // Replaces each digit by nine minus itself, so 120945 becomes 879054. No digit equals its
  // replacement, so the code is wrong whatever was sent, but has the right length.
  await typedCode.fill(code.replaceAll(/./g, (digit) => String(9 - Number(digit))));
  await sheet.getByLabel('Password', { exact: true }).fill('a first password');
  await link.click();
  await expect(typedCode).toHaveAccessibleDescription(/^This code is wrong, has expired/);

  await sheet.getByLabel('Email address').fill('another@example.com');
  await typedCode.fill(code);
  // The code was sent to the first address, so it must not be usable for another one.
  await expect(link).toBeDisabled();
  await sheet.getByLabel('Email address').fill(email);
  // Back at the first address, the code from before works. No new one is requested.
  await typedCode.fill(code);
  await link.click();
  await expect(page.getByText(email)).toBeVisible();
  await expect(page.getByRole('button', { name: 'Change password' })).toBeVisible();
  const credentials = { email, password: 'a first password' };
  // Signs in at the service directly, which proves that the address and the password were saved
  // together.
  expect(await service.post('/auth/login', credentials)).toHaveProperty('tokens');
});

test('a user can set a password, and change it by entering the old one', async ({
  page,
  service,
}) => {
  await openNewAccount(page, service);
  await page.getByRole('button', { name: 'Set a password' }).click();
  const sheet = page.getByRole('dialog');
  const save = sheet.getByRole('button', { name: 'Save' });
  const repeated = sheet.getByLabel('Confirm new password');
  await sheet.getByLabel('New password', { exact: true }).fill('a first password');
  await repeated.fill('a first passwore');
  // The complaint about the differing last letter is expected once the user has left the field.
  await repeated.blur();
  await expect(sheet.getByText('The two passwords don’t match')).toBeVisible();
  await expect(save).toBeDisabled();
  await repeated.fill('a first password');
  await save.click();
  await expect(page.getByText('Password set')).toBeVisible();

  await page.getByRole('button', { name: 'Change password' }).click();
  await sheet.getByLabel('Current password').fill('a wrong password');
  await sheet.getByLabel('New password', { exact: true }).fill('another password');
  await repeated.fill('another password');
  await save.click();
  await expect(page.getByText('Couldn’t save')).toBeVisible();
  // Only the current password is typed again, so the sheet must have kept both entries of the new
  // one after the failure.
  await sheet.getByLabel('Current password').fill('a first password');
  await save.click();
  await expect(page.getByText('Password changed')).toBeVisible();
});
