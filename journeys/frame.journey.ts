/*
 * Checks the frame around the pages: keyboard focus, tabs, headers and the side navigation, in a
 * browser and in simulated hosts. The screen size and the host are set before signing in, so that
 * the application starts with them. The steps then navigate by keys, clicks, touches or history
 * events and compare the address with what is shown.
 */
import { installHost } from './support/hosts.ts';
import { expect, test } from './support/service.ts';

const phone = { width: 390, height: 844 };

test('a keyboard user can skip the navigation without changing the address', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // Press a key while the page is still loading. The focus must begin at the top of the page even then.
  await page.reload({ waitUntil: 'commit' });
  // Shift alone does not move the focus, so the Tab that follows reveals where it begins.
  await page.keyboard.press('Shift');
  await expect(page.locator('#vl-main')).toBeVisible();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('link', { name: 'Skip to main content' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('main')).toBeFocused();
  // The comparison with the whole address would fail if the skip link left a fragment such as
  // #vl-main behind.
  await expect(page).toHaveURL(`${service.address}/`);
});

test('in the mini program, a phone has tabs, and the settings lead back to the profile', async ({
  page,
  service,
}) => {
  await page.setViewportSize(phone);
  await installHost(page, 'installMiniProgram');
  await service.signIn(page);

  const tabs = page.getByRole('navigation', { name: 'Vorlane' });
  await tabs.getByRole('button', { name: 'Recordings' }).click();
  await expect(page).toHaveURL(/\/timeline$/);
  // An unchanged length after the next tab shows that changing tabs replaces the history entry. A
  // pushed entry would turn a length of 4 into 5.
  const length = await page.evaluate(() => history.length);
  await tabs.getByRole('button', { name: 'Assistant' }).click();
  expect(await page.evaluate(() => history.length)).toBe(length);

  // This loads the page directly, without visiting /settings first. The back button must therefore
  // find the parent pages itself instead of relying on the history.
  await page.goto('/settings/about');
  const header = page.getByRole('banner');
  await expect(header).toContainText('About');
  await expect(tabs.getByRole('button', { name: 'Profile' })).toHaveAttribute(
    'aria-current',
    'page',
  );
  await header.getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL(/\/settings$/);
  await header.getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL(/\/profile$/);
  await expect(header).toBeHidden();
});

test('in the mobile shell, swiping opens the next or the previous tab', async ({
  page,
  service,
}) => {
  await page.setViewportSize(phone);
  await installHost(page, 'installMobileShell');
  await service.signIn(page);
  await expect(page.locator('#vl-main')).toBeVisible();
  // Touch objects must be created inside the page, so only the two horizontal places are passed
  // in. At the end no finger is left in touches, and the final place is in changedTouches. From
  // 300 to 100 the finger moves 200 pixels to the left, which opens the next tab; the reverse
  // opens the previous one.
  const swipe = (...places: [from: number, to: number]) =>
    page.locator('#vl-main > div').evaluate((target, xs) => {
      const [start, end] = xs.map(
        (clientX) => new Touch({ identifier: 1, target, clientX, clientY: 200 }),
      );
      const send = (type: string, touches: Touch[], changedTouches: Touch[]) =>
        target.dispatchEvent(new TouchEvent(type, { touches, changedTouches, bubbles: true }));
      send('touchstart', [start!], [start!]);
      send('touchend', [], [end!]);
    }, places);
  await swipe(300, 100);
  await expect(page).toHaveURL(/\/timeline$/);
  await swipe(100, 300);
  await expect(page).toHaveURL(`${service.address}/`);
});

test('in the mini program, a tablet shows the conferences of the user inside the frame', async ({
  page,
  service,
}) => {
  await page.setViewportSize({ width: 1024, height: 768 });
  await installHost(page, 'installMiniProgram');
  await service.signIn(page);

  await expect(page.getByRole('button', { name: 'Open menu' })).toBeVisible();
  // Navigate in the same way as a link within the application.
  await page.evaluate(() => {
    history.pushState({ usr: { inApp: true }, key: 'events' }, '', '/meetings/manage');
    // pushState does not fire popstate, so without this event the router would not notice the new
    // address.
    dispatchEvent(new PopStateEvent('popstate'));
  });
  await expect(page.getByRole('heading', { name: 'My events' })).toBeVisible();
  await expect(page.getByRole('complementary', { name: 'Vorlane' })).toBeVisible();
});

test('the companion of a theme comments on a change of tabs', async ({ page, service }) => {
  // An init script runs before the scripts of the page, so the theme is already stored when the
  // application first reads it.
  await page.addInitScript(() =>
    localStorage.setItem('vorlane.ui2.preferences', '{"theme":"doudou"}'),
  );
  await service.signIn(page);
  // The companion loads after the first page, so it may miss the first clicks.
  await expect(async () => {
    // Both clicks belong to the attempt, because each retry needs a new change of tabs for the
    // companion to comment on.
    await page.getByRole('button', { name: 'Record', exact: true }).click();
    await page.getByRole('button', { name: 'Work', exact: true }).click();
    await expect(page.getByText('Ask me anything, I’ll dig it up')).toBeVisible({ timeout: 3000 });
  }).toPass();
});
