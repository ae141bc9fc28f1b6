/*
 * Follows invitations and daily check-ins from the click to the rewards they bring. Two users on
 * separate devices redeem each other's codes in the first journey, and a series of prepared days
 * leads to a level in the second. Both provoke a failure on the way, by a held response or a
 * scripted status, and then check that the benefit was given once. State that would take long to
 * reach through the pages is set up by direct calls to the service.
 */
import { expect, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';

test("a friend can sign up through an invitation link, and both users can redeem each other's code once", async ({
  page,
  service,
  openDevice,
}) => {
  // Reading the copied link back from the clipboard needs these permissions.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await service.signIn(page);
  await page.goto('/growth');
  await page.getByRole('button', { name: 'Copy your link' }).click();
  await expect(page.getByText('Link copied')).toBeVisible();
  const link = await page.evaluate(() => navigator.clipboard.readText());
  await page.getByRole('link', { name: 'Codes and history' }).click();
  await expect(page).toHaveURL(/\/growth\/invite$/);

  const friend = await openDevice();
  await friend.goto(link);
  const signIn = new SignInPage(friend, service);
  await signIn.proveContact('ada@example.com');
  await signIn.fill({ username: 'Ada', password: 'first-pass-1' });
  await signIn.button('registerSubmit').click();
  await expect(friend).toHaveURL(/\/onboarding$/);
  // The friend registered in the page, so a separate login gets the tokens with which the
  // onboarding is completed outside the page.
  const { tokens } = await service.post('/auth/login', {
    email: 'ada@example.com',
    password: 'first-pass-1',
  });
  await service.completeOnboarding(tokens);

  // Reads the service's list anew on each call, so it can be polled and later shows the repeated
  // request as well.
  const redemptions = async () =>
    (await service.requests()).filter(({ call }) => call === 'POST /growth/referral-redemptions');
  await friend.goto('/growth/invite');
  const code = new URL(link).searchParams.get('referral_code')!;
  await friend.getByLabel('Your friend’s code').fill(code);
  await friend.getByRole('button', { name: 'See what you get' }).click();
  const offer = friend.getByRole('dialog', { name: 'See what you get' });
  await expect(offer.getByText('Warm welcome', { exact: true })).toBeVisible();
  // Delay the response until the page was reloaded. The page must then repeat the same request.
  await service.hold('POST /growth/referral-redemptions');
  await offer.getByRole('button', { name: 'Redeem' }).click();
  // Reload only after the request has arrived. Otherwise the reload could cancel it, and there
  // would be nothing to repeat.
  await expect.poll(async () => (await redemptions()).length).toBe(1);
  await friend.reload();
  await service.release();
  await friend.getByRole('button', { name: 'Try again' }).click();
  await expect(friend.getByText('You redeemed a friend’s code')).toHaveCount(1);
  const asked = await redemptions();
  // The bodies are compared as text, because a set would treat two equal objects as different. A
  // first attempt and a repetition with the same body leave one entry; a changed body would leave
  // two.
  expect(new Set(asked.map(({ body }) => JSON.stringify(body))).size).toBe(1);

  await page.getByRole('button', { name: 'Refresh' }).click();
  await expect(page.getByText('A friend redeemed your code')).toHaveCount(1);
  await page.getByLabel('Your friend’s code').fill(await friend.locator('code').innerText());
  await page.getByRole('button', { name: 'See what you get' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Redeem' }).click();
  // An open dialog keeps the focus, so wait until it is closed.
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(page.getByText('You redeemed a friend’s code')).toHaveCount(1);
  await expect(page.getByText('A friend redeemed your code')).toHaveCount(1);
  // This code comes from the first user's own link, and it is now entered on that user's page.
  await page.getByLabel('Your friend’s code').fill(code);
  await page.getByRole('button', { name: 'See what you get' }).click();
  await expect(page.getByRole('dialog').getByText('This is your own code.')).toBeVisible();
});

test('check-ins on consecutive days lead to a new level, whose reward can be claimed once', async ({
  page,
  service,
}) => {
  const { accessToken } = await service.newSession();
  // Six check-ins on the days before today make the one in the page the seventh in a row. The day
  // is set before each call, since the check-in counts for the day that the service has at that
  // moment.
  for (const day of [-6, -5, -4, -3, -2, -1]) {
    await service.setGrowthDay(day);
    await service.post('/growth/check-in', {}, accessToken);
  }
  await service.setGrowthDay(0);
  await service.signIn(page);
  await page.goto('/growth');
  await page.getByText('Level, check-ins and tasks').click();
  // The first press on the button meets this failure. After the retry has removed the message, the
  // button is pressed a second time.
  await service.script('POST /growth/check-in', { status: 503 });
  const week = page.getByRole('main').getByRole('listitem').filter({ hasText: 'Today' });
  await expect(week).toBeVisible();
  await page
    .getByRole('main')
    .getByRole('button', { name: 'Check in', exact: true })
    .last()
    .click();
  const failure = page.getByRole('alert').filter({ hasText: 'Your growth couldn’t be updated' });
  await failure.getByRole('button', { name: 'Retry' }).click();
  await expect(failure).toBeHidden();
  await page
    .getByRole('main')
    .getByRole('button', { name: 'Check in', exact: true })
    .last()
    .click();
  await expect(page.getByText('Checked in · +60 XP')).toBeVisible();

  const level = page.getByRole('region', { name: 'Rewards of level 2' });
  await expect(level.getByText('Storyteller')).toBeVisible();
  await page.getByRole('button', { name: 'Claim' }).first().click();
  await expect(page.getByText('It’s yours', { exact: true })).toBeVisible();
  await page.reload();
  // A button that has not loaded yet also counts as hidden. Waiting for the progress text first
  // makes the next check meaningful after the reload.
  await expect(page.getByText('1 of 5 done')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Claim' })).toBeHidden();

  await page.getByRole('button', { name: 'XP history' }).click();
  const history = page.getByRole('dialog', { name: 'XP history' });
  await expect(history.getByRole('listitem').filter({ hasText: '+50 XP' })).toContainText(
    'Day after day',
  );
});
