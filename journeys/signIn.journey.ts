/*
 * Checks the ways into an account: registration, sign-in by password, code, password reset or
 * WeChat, and the invite codes that come with a link. Tables drive much of it: a row names a way
 * to sign in, and a loop makes a test of each row. SignInPage operates the forms, and the tests
 * then judge by the address reached: a new account lands on /onboarding, while a visitor who was
 * stopped at /timeline returns there. Whether a session lasts is tested with a second tab, opened
 * in the same browser context.
 */
import type { LanguageCode } from '../src/i18n/supportedLanguages.ts';
import { expect, forgetSession, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';
import { agreeAtWechat, linkWechat } from './support/wechat.ts';

const desktop = { width: 1440, height: 900 };
const phone = { width: 390, height: 844 };

/** Ways to sign in to an existing account. */
const signInMethods = {
  // The password must equal the one that the registration test below fills in.
  async password(signIn: SignInPage, contact: string) {
    await signIn.signIn(contact, 'first-pass-1');
  },
  async code(signIn: SignInPage, contact: string) {
    await signIn.proveContact(contact);
    await signIn.button('signIn').click();
  },
  // Setting the new password is the last step, so the reset itself must sign the user in.
  async 'new password'(signIn: SignInPage, contact: string) {
    await signIn.choose('passwordSignIn');
    await signIn.button('forgotPassword').click();
    await signIn.proveContact(contact);
    await signIn.fill({ newPassword: 'second-pass-2' });
    await signIn.button('resetSubmit').click();
  },
};

/**
 * The rows don't try every combination. Each language occurs once, each way back twice and each
 * window size three times. The keyof type turns a misspelt way into a type error.
 */
const newcomers: [LanguageCode, typeof phone, contact: string, back: keyof typeof signInMethods][] =
  [
    ['en', desktop, 'ada@example.com', 'password'],
    ['zh', phone, '13800000001', 'code'],
    ['ja', desktop, 'ada@example.com', 'new password'],
    ['ko', phone, 'ada@example.com', 'code'],
    ['es', phone, '600000001', 'new password'],
    ['fr', desktop, '600000001', 'password'],
  ];

for (const [locale, viewport, contact, back] of newcomers) {
  // test.use applies to the whole group around it. Without a group for each row, the rows would
  // overwrite each other's locale and window size.
  test.describe(() => {
    test.use({ locale, viewport, contextOptions: { reducedMotion: 'reduce' } });

    test(`a user can register with ${contact} in ${locale}, and sign in again by ${back}`, async ({
      page,
      service,
    }) => {
      // The page object gets the same locale as the browser, because it has to find the buttons by
      // their translated labels.
      const signIn = new SignInPage(page, service, locale);
      await page.goto('/info');
      // Found by its target, since the text of the link differs between languages.
      await page.locator('main a[href^="/login"]').first().click();
      await signIn.button('createAccount').click();
      await signIn.proveContact(contact);
      await signIn.fill({ username: 'Ada', password: 'first-pass-1' });
      await signIn.button('registerSubmit').click();
      await expect(page).toHaveURL(/\/onboarding$/);

      await forgetSession(page);
      await page.goto('/login');
      await signInMethods[back](signIn, contact);
      // The account is the one just registered, and its onboarding is still undone, so the sign-in
      // leads there again.
      await expect(page).toHaveURL(/\/onboarding$/);
    });
  });
}

for (const remember of [true, false]) {
  test(`a session is ${remember ? '' : 'not '}remembered, as the user has chosen`, async ({
    page,
    context,
    service,
  }) => {
    const signIn = new SignInPage(page, service);
    // A page that needs an account sends the visitor to the sign-in, and back here afterwards.
    await page.goto('/timeline');
    await signIn.enterPassword();
    await signIn.field('rememberDevice').setChecked(remember);
    await signIn.button('signIn').click();
    await expect(page).toHaveURL(/\/timeline$/);
    // Within the same tab the session must survive a reload, whichever choice was made.
    await page.reload();
    const account = { name: 'Personal settings' };
    await expect(page.getByRole('button', account)).toBeVisible();

    // A new tab shares cookies and local storage with the first, but not its session storage. It
    // loads the app only after the first tab has closed, like a later visit.
    const nextVisit = await context.newPage();
    await page.close();
    await nextVisit.goto('/timeline');
    if (!remember) {
      await expect(nextVisit).toHaveURL(/\/login$/);
      return;
    }
    await expect(nextVisit.getByRole('button', account)).toBeVisible();
    // A visitor who is signed in must be sent away from the sign-in page.
    await nextVisit.goto('/login');
    await expect(nextVisit).not.toHaveURL(/\/login$/);
  });
}

const methodsBesidePassword = {
  code: signInMethods.code,
  'new password': signInMethods['new password'],
  // Takes no contact, although the loop passes one: the WeChat account decides who signs in.
  async WeChat(signIn: SignInPage) {
    await signIn.agree();
    await signIn.button('wechatSignIn').click();
  },
};

for (const [way, signInBy] of Object.entries(methodsBesidePassword)) {
  test(`after a reload, the choice not to stay signed in also applies to a sign-in by ${way}`, async ({
    page,
    context,
    service,
  }) => {
    const signIn = new SignInPage(page, service);
    await page.goto('/timeline');
    // The box belongs to the password form, but nobody signs in there. The choice must be stored
    // when the box is cleared, outlive the reload and then hold for another way to sign in.
    await signIn.choose('passwordSignIn');
    await signIn.field('rememberDevice').uncheck();
    await page.reload();
    // Done for each way, though only the one through WeChat uses it. It must come before signInBy,
    // which presses the button.
    await linkWechat(service, 'friend');
    await agreeAtWechat(page, 'friend');
    await signInBy(signIn, 'sam@example.com');
    await expect(page).toHaveURL(/\/timeline$/);

    const nextVisit = await context.newPage();
    await page.close();
    await nextVisit.goto('/timeline');
    await expect(nextVisit).toHaveURL(/\/login$/);
  });
}

test('a user can sign in with the keyboard alone', async ({ page }) => {
  await page.goto('/login');
  await expect(page.getByLabel('Email or phone number')).toBeFocused();
  await page.keyboard.type('sam@example.com');
  // Shift+Tab moves back from the field to the tabs, and ArrowLeft selects the password form. The
  // next Tab enters that form at its first field.
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.press('Tab');
  // The password form has taken over the email address, so skip its field.
  await page.keyboard.press('Tab');
  await page.keyboard.type('sample-pass-1');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toHaveText('Please agree to the terms first.');

  // The missed checkbox now has the focus.
  await page.keyboard.press('Space');
  // Enter submits the form from the checkbox too, so there is no need to reach the button.
  await page.keyboard.press('Enter');
  await expect(page).not.toHaveURL(/\/login$/);
});

/**
 * The autocomplete values of each panel, in the order in which its fields stand on the page.
 */
const hints = {
  smsCodeSignIn: ['username', 'one-time-code'],
  passwordSignIn: ['username', 'current-password'],
  emailOrPhoneRegister: ['username', 'one-time-code', 'nickname', 'new-password'],
  forgotPassword: ['username', 'one-time-code', 'new-password'],
} as const;

test('every field has the hint that password managers need', async ({ page, service }) => {
  const signIn = new SignInPage(page, service);
  const inputs = page.locator('form input:not([type=checkbox])');
  const expectHints = async (panel: keyof typeof hints) => {
    // The count comes first: the loop alone wouldn't notice an extra field without a hint.
    await expect(inputs).toHaveCount(hints[panel].length);
    for (const [index, hint] of hints[panel].entries())
      await expect(inputs.nth(index)).toHaveAttribute('autocomplete', hint);
  };
  await page.goto('/login');
  await expectHints('smsCodeSignIn');
  await signIn.button('emailOrPhoneRegister').click();
  await signIn.button('backToSignIn').click();
  for (const panel of ['emailOrPhoneRegister', 'forgotPassword'] as const) {
    // The link for a forgotten password is on the password form, so each round starts from there.
    await signIn.choose('passwordSignIn');
    await expectHints('passwordSignIn');
    await signIn.button(panel).click();
    await expectHints(panel);
    await signIn.button('backToSignIn').click();
  }
});

test('an invite code from a link is kept while the visitor reads other pages, and can be replaced', async ({
  page,
  service,
}) => {
  const signIn = new SignInPage(page, service);
  await page.goto('/invite?referral_code=FRIEND');
  await page.getByRole('link', { name: 'Vorlane', exact: true }).click();
  await page.getByRole('contentinfo').getByRole('link', { name: 'Privacy Policy' }).click();
  await page.getByRole('tab', { name: 'Terms of Service' }).click();
  // The code must stay in the address from page to page, or the registration couldn't fill it in.
  await expect(page).toHaveURL(/\/terms\?referral_code=FRIEND$/);
  await page.getByRole('link', { name: 'Sign in' }).click();
  await signIn.proveContact('ada@example.com');
  await expect(signIn.field('inviteCode')).toHaveValue('FRIEND');
  await signIn.fill({ username: 'Ada', password: 'first-pass-1', inviteCode: 'unknown' });
  await signIn.button('registerSubmit').click();
  await expect(signIn.field('inviteCode')).toHaveAccessibleDescription(
    'This invite code isn’t valid. Please check it.',
  );

  // Only the code is entered again, so the refused form must have kept the name and the password.
  await signIn.fill({ inviteCode: 'welcome' });
  await signIn.button('registerSubmit').click();
  await expect(page).toHaveURL(/\/onboarding$/);
  // The attempt with “unknown” may be in the list as well, so take the last registration.
  const { body } = (await service.requests()).findLast(
    ({ path }) => path === '/auth/email/register',
  )!;
  // The user typed “welcome”, but it is sent in capitals. The code from the link must not go along
  // with it, since the user has replaced it.
  expect(body).toMatchObject({ invite_code: 'WELCOME' });
  expect(body).not.toHaveProperty('referral_code');
});

test('an invitation also applies to a registration through WeChat', async ({ page, service }) => {
  // The answer of WeChat must be ready before its button is pressed. This person has no account
  // yet, which leads to the last step below.
  await agreeAtWechat(page, 'stranger');
  await page.goto('/login?referral_code=FRIEND');
  // An invitation opens the registration, while the WeChat button is used from the sign-in form.
  await page.getByRole('button', { name: 'Back to sign in' }).click();
  await page.getByRole('checkbox', { name: /I confirm/ }).check();
  await page.getByRole('button', { name: /WeChat/ }).click();

  await expect(page.getByRole('heading', { name: 'One last step' })).toBeVisible();
  await page.getByLabel('Phone number').fill('13800000001');
  // all() doesn't wait, but the heading above has already shown that the form is there.
  for (const consent of await page.getByRole('checkbox').all()) await consent.check();
  await page.getByRole('button', { name: /Send/ }).click();
  await expect.poll(service.codes).toHaveLength(1);
  const [sent] = await service.codes();
  await page.getByLabel('Verification code').fill(sent!.code);
  await page.getByRole('button', { name: 'Confirm and sign in' }).click();
  await expect(page).toHaveURL(/\/onboarding$/);
  const completed = (await service.requests()).find(({ path }) => path === '/auth/oauth/complete');
  // A code that came with the link is sent as referral_code, whereas one typed by the user goes
  // into invite_code, as in the test above.
  expect(completed?.body).toMatchObject({ invite_code: '', referral_code: 'FRIEND' });
});
