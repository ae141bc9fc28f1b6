/*
 * Tests what a visitor sees when signing in goes wrong: refusals, a lost connection, slow answers,
 * missing sign-in methods, wrong codes and lost consent. The service fixture is told beforehand
 * how to answer, by script, hold or stop, and then the form is used as a visitor would use it. A
 * scripted answer serves a single request, so trying again reaches the normal service. The order
 * therefore matters: arrange the answer, start listening for it, and only then press the button.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';

// Without these permissions, the page couldn't copy, or the test read the clipboard, unless
// someone answered a prompt.
test.use({
  contextOptions: { reducedMotion: 'reduce' },
  permissions: ['clipboard-read', 'clipboard-write'],
});

const copiedText = (page: Page) => page.evaluate(() => navigator.clipboard.readText());

const refusals: [status: number, sentence: string][] = [
  [401, 'These details don’t match. Please check them and try again.'],
  [429, 'Too many requests. Please wait a moment and try again.'],
  [500, 'The server is temporarily unavailable. Please try again later.'],
  [503, 'The service is temporarily unavailable. Please try again later.'],
];

test('every failed sign-in shows one sentence, offers a trace ID to copy, and keeps the form as it was', async ({
  page,
  service,
}) => {
  const signIn = new SignInPage(page, service);
  await page.goto('/login');
  await signIn.enterPassword();
  // Alerts from earlier rounds may still be open, so the filter picks the right one. toHaveText
  // then compares the whole text, so an alert that says more than the sentence fails.
  const expectError = (sentence: string) =>
    expect(page.getByRole('alert').filter({ hasText: sentence })).toHaveText(sentence);
  for (const [status, sentence] of refusals) {
    await service.script('POST /auth/login', { status });
    // Listen before the click, or a fast answer could slip by. The trace ID is read from this
    // answer, so each round checks its own.
    const answer = page.waitForResponse('**/auth/login');
    await signIn.button('signIn').click();
    await expectError(sentence);
    const traceId = await (await answer).headerValue('x-trace-id');
    // Messages from earlier rounds may still offer the same button, and the newest is the last.
    await page.getByRole('button', { name: 'Copy diagnostics' }).last().click();
    // Writing to the clipboard takes a moment, and until then it holds the text of the round
    // before.
    await expect.poll(() => copiedText(page)).toContain(`trace_id: ${traceId}`);
  }
  // With the service stopped there is no status at all, so the page must recognise the failed
  // connection by itself.
  await service.stop();
  await signIn.button('signIn').click();
  await expectError('Connection problem. Check your network and try again.');
  await service.start();
  // Nothing is filled in again. This sign-in succeeds only if the form has kept the contact, the
  // password and the consent through five failures.
  await signIn.button('signIn').click();
  await expect(page).not.toHaveURL(/\/login$/);
});

test('a slow sign-in is sent only once, even if the user submits the form several times', async ({
  page,
  service,
}) => {
  await service.hold('POST /auth/login');
  // The connection also breaks before the account has loaded, so the page must request the account again.
  await service.script('GET /users/me', { drop: 'request' });
  const signIn = new SignInPage(page, service);
  await page.goto('/timeline');
  await signIn.enterPassword();
  // The first request is still held, so the second and third Enter arrive while the form is
  // waiting. They must not send anything.
  for (let presses = 0; presses < 3; presses += 1) await signIn.field('password').press('Enter');
  await service.release();
  await expect(page).toHaveURL(/\/timeline$/);
  await expect(page.getByRole('button', { name: 'Personal settings' })).toBeVisible();
  const logins = (await service.requests()).filter(({ path }) => path === '/auth/login');
  expect(logins).toHaveLength(1);
});

test("if the sign-in methods can't be loaded, the page shows an error and can try again", async ({
  page,
  service,
}) => {
  // Only the first request fails. The press on the message further down asks again and gets the
  // real methods.
  await service.script('GET /auth/config', { status: 503 });
  const answer = page.waitForResponse('**/auth/config');
  await page.goto('/login');
  const traceId = await (await answer).headerValue('x-trace-id');
  await page.getByRole('button', { name: /^Trace ID/ }).click();
  // This button copies the bare ID, so the text must be equal, unlike the longer diagnostics
  // above.
  await expect.poll(() => copiedText(page)).toBe(traceId);
  await page.getByRole('button', { name: /temporarily unavailable/ }).click();
  await expect(page.getByLabel('Email or phone number')).toBeFocused();
});

test('the page shows only the sign-in methods that the service offers', async ({
  page,
  service,
}) => {
  // Registration and code delivery by email are off in all three cases. Only loginEnabled and the
  // other providers change.
  const email = { provider: 'email', registrationEnabled: false, codeDeliveryEnabled: false };
  const open = async (path: string, loginEnabled: boolean, providers: object) => {
    const providerCapabilities = [{ ...email, loginEnabled }];
    const body = { edition: 'personal', providers, providerCapabilities };
    // The page asks for its methods while it loads, so the answer must be scripted before goto.
    await service.script('GET /auth/config', { body });
    await page.goto(path);
  };
  await open('/login', true, {});
  await expect(page.getByLabel('Password', { exact: true })).toBeVisible();
  // With one method there is nothing to choose between, so no tabs are shown.
  await expect(page.getByRole('tab')).toHaveCount(0);

  // Without registration, even a visitor with an invitation sees the sign-in form.
  await open('/invite?referral_code=FRIEND', false, { sms: true });
  await expect(page.getByRole('heading', { name: 'Sign in to Vorlane' })).toBeVisible();
  await expect(page.getByLabel('Verification code')).toBeVisible();

  await open('/login', false, {});
  // The message is also the button to try again. No script is left by then, so the service offers
  // its usual two methods.
  await page.getByRole('button', { name: 'Sign-in isn’t available right now.' }).click();
  await expect(page.getByRole('tab')).toHaveCount(2);
});

test('an unknown user is led to the registration, and a known user back to the sign-in', async ({
  page,
  service,
}) => {
  const signIn = new SignInPage(page, service);
  await page.goto('/login');
  await signIn.signIn('2025550123', 'first-pass-1');
  await page.getByRole('button', { name: 'Sign up' }).click();
  // The number is carried over to the registration. Since it is already filled in, the focus goes
  // on to the code.
  await expect(signIn.field('identifierLabel')).toHaveValue('2025550123');
  await expect(signIn.field('code')).toBeFocused();

  // Makes the service say that the number is taken, though the sign-in above has just treated it
  // as unknown. This leads the user the other way, from the registration back to the sign-in.
  await service.script('POST /auth/phone/register', {
    status: 409,
    body: { code: 'AUTH_BINDING_CONFLICT' },
  });
  await signIn.proveContact('2025550123');
  await signIn.fill({ username: 'Ada', password: 'first-pass-1' });
  await signIn.button('registerSubmit').click();
  await expect(page.getByText('This number already has an account.')).toBeVisible();
  await expect(signIn.field('identifierLabel')).toHaveValue('2025550123');
  // The number comes along, but the password doesn't: it was chosen for a new account and needn't
  // be that of the existing one.
  await expect(signIn.field('password')).toHaveValue('');
  await expect(signIn.field('password')).toBeFocused();
});

test('a wrong address or code can be corrected, and a new user can register at once', async ({
  page,
  service,
}) => {
  const signIn = new SignInPage(page, service);
  await page.goto('/login');
  await service.script('POST /auth/email/send-code', { status: 400 });
  await signIn.fill({ identifierLabel: 'ada@example' });
  await signIn.button('sendCode').click();
  await expect(signIn.field('identifierLabel')).toHaveAccessibleDescription(
    /^This email or phone number doesn’t look right/,
  );

  await signIn.proveContact('ada@example.com');
  const code = await signIn.field('code').inputValue();
  // Makes a code that is surely wrong but still has six digits. 004211 becomes 004212, and 999999
  // wraps round to 000000.
  await signIn.fill({ code: String((Number(code) + 1) % 1_000_000).padStart(6, '0') });
  await signIn.button('signIn').click();
  const refusal = page.getByText('This code is wrong, has expired or was already used.');
  // The message appears in a toast and at the field.
  await expect(refusal).toHaveCount(2);

  // A toast doesn't close by itself while the pointer is over it.
  await page.getByRole('listitem').filter({ has: refusal }).hover();
  await signIn.fill({ code });
  await signIn.field('code').press('Enter');
  // The pointer still rests on the toast and keeps it open, so the toast and the message at the
  // field must both be removed by the new attempt.
  await expect(refusal).toHaveCount(0);
  // The code is right this time, but the address has no account, so the page offers to register.
  // The address must not have to be typed again.
  await page.getByRole('button', { name: 'Sign up' }).click();
  await expect(signIn.field('username')).toBeVisible();
  await expect(signIn.field('identifierLabel')).toHaveValue('ada@example.com');
});

test('a verification code can still be entered after the page was reloaded', async ({
  page,
  service,
}) => {
  const signIn = new SignInPage(page, service);
  await page.goto('/login');
  await signIn.button('emailOrPhoneRegister').click();
  await signIn.proveContact('ada@example.com');
  await page.reload();
  // The focus shows that the page remembers, across the reload, that a code is on its way.
  // Otherwise it would ask for the contact first.
  await expect(signIn.field('code')).toBeFocused();
  // Typed without choosing a field, so it relies on the focus checked above. The newest code is
  // the last in the list.
  await page.keyboard.type((await service.codes()).at(-1)!.code);
  await signIn.fill({ username: 'Ada', password: 'first-pass-1' });
  await signIn.agree();
  await signIn.button('registerSubmit').click();
  await expect(page).not.toHaveURL(/\/login$/);
});

test('the consent to text messages applies only to one phone number', async ({ page, service }) => {
  const signIn = new SignInPage(page, service);
  const send = signIn.button('sendCode');
  await page.goto('/login');
  await signIn.fill({ identifierLabel: '2025550123' });
  await signIn.agree();
  // The consent was given for the number ending in 123. A change to 124 must clear both boxes, so
  // the next two presses are refused, each naming the box it misses.
  await signIn.fill({ identifierLabel: '2025550124' });
  await send.click();
  const confirmation = page.getByRole('checkbox', { name: /I confirm/ });
  await expect(confirmation).toHaveAccessibleDescription(/^Please confirm your eligibility/);
  await confirmation.check();
  await send.click();
  const messages = page.getByRole('checkbox', { name: /one-time/ });
  await expect(messages).toHaveAccessibleDescription(/^Please agree to receive OTP/);
  await expect(messages).toBeFocused();
  // The refusal has moved the focus to the box, so Space ticks it.
  await page.keyboard.press('Space');
  await send.click();
  // One code in all: the two refused presses have sent nothing.
  await expect.poll(service.codes).toHaveLength(1);
  await expect(signIn.field('code')).toBeFocused();
});
