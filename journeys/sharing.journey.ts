/*
 * Shares moments and live recordings, and opens the links as a visitor, in the mini program and on
 * a phone. The owner works in `page`, while visitors get a device of their own without the owner's
 * session. Links come from the open dialog or directly from the service, and some tests then
 * change the sharing, the network or the loading of scripts to see what a visitor still gets.
 */
import type { Page } from '@playwright/test';
import { hostInputs, installHost, miniProgramPages } from './support/hosts.ts';
import { record } from './support/recordingUser.ts';
import { expect, test } from './support/service.ts';

/**
 * Reads the link from the open dialog, so the sheet must not be closed before this is called.
 */
const linkIn = (page: Page) =>
  page.getByRole('dialog').getByRole('textbox', { name: 'Link' }).inputValue();

test('a visitor can read and play a shared moment until its owner stops sharing', async ({
  openDevice,
  context,
  page,
  service,
}) => {
  // Reading the invitation back from the clipboard needs these permissions.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await service.signIn(page);
  await page.goto('/moments/2');
  const openSheet = page.getByRole('main').getByRole('button', { name: 'Share', exact: true });
  await openSheet.click();
  const sheet = page.getByRole('dialog', { name: /^Share “Moving the workshop/ });
  await sheet.getByRole('button', { name: 'Copy invitation' }).click();
  const link = await linkIn(page);
  const invitation = await page.evaluate(() => navigator.clipboard.readText());
  expect(invitation).toContain('Sam');
  expect(invitation).toContain(link);

  const visitor = await openDevice();
  await visitor.goto(link);
  await expect(visitor.getByRole('heading', { name: 'Moving the workshop' }).first()).toBeVisible();
  await expect(visitor.getByRole('heading', { name: 'Dates' })).toBeVisible();
  const play = visitor.getByRole('button', { name: 'Play the recording' });
  // Sharing a moment doesn't share its sound: the button is missing until the owner allows it.
  await expect(play).toBeHidden();

  const recording = sheet.getByRole('switch', { name: 'Let others hear the recording' });
  await recording.click();
  await expect(recording).toBeChecked();
  // The page was loaded before the permission was given, so it is loaded again.
  await visitor.reload();
  await play.click();
  const pause = visitor.getByRole('button', { name: 'Pause the recording' });
  await expect(pause).toBeVisible();
  const join = visitor.getByRole('link', { name: 'Try Vorlane' });
  // These parts serve the screen only. On paper they must disappear while the summary remains.
  const frame = [pause, join, visitor.getByRole('banner'), visitor.getByRole('contentinfo')];
  for (const part of frame) await expect(part).toBeVisible();
  await visitor.emulateMedia({ media: 'print' });
  for (const part of frame) await expect(part).toBeHidden();
  await expect(visitor.getByRole('heading', { name: 'Dates' })).toBeVisible();
  await visitor.emulateMedia({ media: 'screen' });
  await visitor.getByRole('button', { name: 'Sources: 1' }).first().click();
  await visitor.getByRole('button', { name: 'Show in the transcript' }).click();
  await expect(visitor.getByText('How heavy is it?')).toBeVisible();
  // This visitor loads the page while it is shared, but plays nothing yet. The button is pressed
  // after the end of the sharing, so a page that is already open must also lose access.
  const latecomer = await openDevice();
  await latecomer.goto(link);
  const late = latecomer.getByRole('button', { name: 'Play the recording' });
  await expect(late).toBeVisible();

  await page.keyboard.press('Escape');
  await openSheet.click();
  // Opening the sheet again must show the existing link, or the one already passed on would be
  // replaced.
  expect(await linkIn(page)).toBe(link);
  await sheet.getByRole('button', { name: 'Stop sharing' }).click();
  await page
    .getByRole('dialog', { name: 'Stop sharing this conversation?' })
    .getByRole('button', { name: 'Stop sharing' })
    .click();
  await expect(sheet).toBeHidden();
  await late.click();
  await expect(latecomer.getByText('This content doesn’t exist')).toBeVisible();
  await visitor.reload();
  await expect(visitor.getByText('This content doesn’t exist')).toBeVisible();
});

test('a shared link shows its content before the client has loaded, and is hidden from search engines', async ({
  page,
  service,
}) => {
  const { url } = await service.share('2');
  expect((await page.request.get(url)).headers()['x-robots-tag']).toBe('noindex');

  // The executor of a promise runs at once, so `arrive` is the real resolver before the route is
  // set up. Calling it lets the held script through.
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => (arrive = resolve));
  await page.route('**/assets/main-*.js', async (route) => {
    await arrival;
    await route.continue();
  });
  // The load event would wait for the held script, and `goto` with it, so wait only until the
  // answer begins to arrive.
  await page.goto(url, { waitUntil: 'commit' });
  await expect(page.getByRole('heading', { name: 'Moving the workshop' })).toBeVisible();
  // The first content has no links yet, which shows that the client has not taken over.
  await expect(page.getByRole('link')).toHaveCount(0);
  arrive();
  await expect(page.getByRole('heading', { name: 'Dates' })).toBeVisible();
  // The client must use the content that came with the page rather than fetch it again. The
  // pattern matches reading the share itself, not creating it or calls below it.
  expect(
    (await service.requests()).filter(({ call }) => /^GET .*shares\/[^/]+$/.test(call)),
  ).toHaveLength(1);
});

test('a visitor whose session has expired can still open a shared link', async ({
  page,
  service,
}) => {
  const { url } = await service.share('2');
  await page.goto('/terms');
  // The service never issued this token, so the refresh must fail. It is stored on a public page,
  // because storage belongs to the origin.
  await page.evaluate(() => localStorage.setItem('vorlane.refresh_token', 'spent'));
  await page.goto(url);
  await expect(page.getByRole('heading', { name: 'Dates' })).toBeVisible();
  // The failed refresh must not send the visitor to the sign-in page.
  await expect(page).toHaveURL(url);
});

test('a visitor can follow a recording from the live transcript to the summary, in spite of a lost connection', async ({
  openDevice,
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service);
  await page.getByRole('button', { name: 'More options' }).click();
  await page.getByRole('menuitem', { name: 'Share live results' }).click();
  await expect(page.getByRole('dialog').getByRole('textbox', { name: 'Link' })).toBeVisible();
  const visitor = await openDevice();
  await visitor.goto(await linkIn(page));
  await page.keyboard.press('Escape');
  await expect(visitor.getByText('Recording · Updating live')).toBeVisible();
  const words = visitor.getByText('This is a sample conversation.');
  await expect(words.first()).toBeVisible();

  await visitor.context().setOffline(true);
  // The visitor's open connection is ended while there is no network, so the page has to connect
  // again afterwards.
  await service.cut();
  await visitor.context().setOffline(false);
  await expect(visitor.getByText('Recording · Updating live')).toBeVisible();

  await recorder.stop();
  // The tabs belong to the finished moment, so the page has changed from live to summary without a
  // reload.
  await expect(visitor.getByRole('tab', { name: 'Transcript' })).toBeVisible();
  await expect(visitor.getByText('Updating live')).toBeHidden();
  await visitor.getByRole('tab', { name: 'Transcript' }).click();
  await expect(words.first()).toBeVisible();
});

test('in the mini program, a shared moment can be shared again, and is listed among the recently opened ones', async ({
  page,
  service,
}) => {
  const { url } = await service.share('2');
  // The host must be there before the page loads, because the page then behaves as part of the
  // mini program.
  await installHost(page, 'installMiniProgram');
  await page.goto(url);
  await page.getByRole('button', { name: 'Share to Moments' }).click();
  await expect.poll(() => miniProgramPages(page)).toHaveLength(1);
  expect((await miniProgramPages(page))[0]).toContain('/pages/web/share-timeline/index?title=');
  await expect(page.getByRole('link', { name: 'Try Vorlane' })).toBeHidden();

  await page.getByRole('link', { name: 'Recently opened' }).click();
  await page.getByRole('button', { name: 'Open “Moving the workshop to Mill Lane”' }).click();
  // The list must lead back to the shared link itself.
  await expect(page).toHaveURL(url);
});

test('on a phone, a link can be shared through the system and through WeChat', async ({
  page,
  service,
}) => {
  await installHost(page, 'installMobileShell');
  await service.signIn(page);
  await page.goto('/moments/2');
  await page.getByRole('main').getByRole('button', { name: 'Share', exact: true }).click();
  await page.getByRole('button', { name: 'Share via…' }).click();
  const link = await linkIn(page);
  // The host is reached asynchronously, so poll until the message has arrived before reading it.
  await expect.poll(() => hostInputs(page, 'AppControl.shareText')).toHaveLength(1);
  const [message] = (await hostInputs(page, 'AppControl.shareText')) as [{ text: string }];
  expect(message.text).toContain(link);

  await page.getByRole('button', { name: 'WeChat', exact: true }).click();
  // The scene is the last segment of the link: one that ends in `/abc` gives `scene=abc`. The full
  // link is passed along as the web address.
  await expect
    .poll(() => hostInputs(page, 'WechatShare.shareMiniProgram'))
    .toMatchObject([
      {
        path: `pages/scan/index?scene=${link.split('/').at(-1)}`,
        version: 'develop',
        webpageUrl: link,
        title: 'Moving the workshop to Mill Lane',
      },
    ]);
  await page.getByRole('button', { name: 'Open in the mini program' }).click();
  await expect.poll(() => hostInputs(page, 'WechatShare.openMiniProgram')).toHaveLength(1);
});
