/*
 * Opens the client's pages at the size of a phone and looks for accessibility problems, touch
 * targets that are too small, and large text that is cut off. The tests bring a page into the
 * state to be checked and hand it to `expectAccessible`, which runs the checks one after another
 * in the open document. The helpers for appearance and text size change the page itself, so their
 * order matters, and `expectAccessible` undoes both changes before it returns. Its checks are
 * soft: a failure is recorded with the page's address, and the test goes on to the remaining
 * pages.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { Page } from '@playwright/test';
import type { AxeResults } from 'axe-core';
import { cutOff } from './support/cutOff.ts';
import { expect, test } from './support/service.ts';

/**
 * Read as text, because the library has to run in the browser and not in Node. ES modules have no
 * `require`, so one is created to find the installed file.
 */
const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

// `setLargeText` restores this same width and height, so change them in both places. Otherwise
// later checks in a test would run at another size than the first.
test.use({
  viewport: { width: 375, height: 740 },
  hasTouch: true,
  isMobile: true,
  contextOptions: { reducedMotion: 'reduce' },
});

/** Returns the accessibility problems that axe finds in the page. */
async function violationsIn(page: Page): Promise<string[]> {
  // The string is evaluated in the page, where `axe` exists only after `expectAccessible` has
  // injected it into the current document. `evaluate` waits for the promise that `axe.run`
  // returns.
  const { violations } = await page.evaluate<AxeResults>(
    // This rule would want the letter in a user's avatar to be part of the name of its button.
    `axe.run({ rules: { 'label-content-name-mismatch': { enabled: false } } })`,
  );
  // A rule that fails on two elements gives two strings, so the report names each element and an
  // empty array means that nothing was found.
  return violations.flatMap(({ id, nodes }) => nodes.map(({ target }) => `${id}: ${target}`));
}

/**
 * Returns the controls whose touch target is smaller than 44 by 44 pixels. Links within a sentence may be smaller, and
 * so may the days of the heatmap, because the timeline leads to them as well.
 */
const smallTargets = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    // Tests what a finger would hit instead of the size of the box, so an enlarged hit area counts
    // and a covered one doesn't. The points lie 21 pixels from the centre, which leaves one pixel
    // of tolerance on each side. A button from 100 to 144 has its centre at 122, and the points
    // 101 and 143 hit it. A button from 100 to 140 is missed at 99, so it is small.
    const isSmall = (control: Element) => {
      // `elementFromPoint` returns null outside the viewport, and `contains(null)` is false.
      // Without scrolling, a control further down would count as small. The rectangle has to be
      // read after this step, because scrolling moves it.
      control.scrollIntoView({ block: 'center' });
      const { left, top, width, height } = control.getBoundingClientRect();
      const [x, y] = [left + width / 2, top + height / 2];
      return [-21, 21].some(
        (off) =>
          !control.contains(document.elementFromPoint(x + off, y)) ||
          !control.contains(document.elementFromPoint(x, y + off)),
      );
    };
    // A label around an input is measured in place of the input, since a tap on the label works as
    // well. Hidden, inert and disabled controls are left out. The `inline` filter is what exempts
    // links within a sentence. `isSmall` comes last because it scrolls the page for every control
    // that it gets.
    return [...document.querySelectorAll('a, button, select, input, label:has(input)')]
      .filter((control) => control.checkVisibility({ visibilityProperty: true }))
      .filter(
        (control) =>
          !control.matches('label input, .sr-only, [inert] *, :disabled, .vl-heatmap__day'),
      )
      .filter((control) => getComputedStyle(control).display !== 'inline')
      .filter(isSmall)
      .map((control) => control.outerHTML.slice(0, 200));
  });

/** Changes the appearance as if the user had done so in another window. */
async function changeAppearance(page: Page, appearance: 'light' | 'dark'): Promise<void> {
  // Browsers send `storage` events only to the other windows of a site, so after writing the value
  // this window has to be sent one by hand. The write replaces the whole stored object, including
  // any other preference in it.
  await page.evaluate((chosen) => {
    const key = 'vorlane.ui2.preferences';
    localStorage.setItem(key, JSON.stringify({ appearance: chosen }));
    window.dispatchEvent(new StorageEvent('storage', { key }));
  }, appearance);
  // Wait until the page has applied the change. Before that, the colour transitions may not have
  // started, and the next step would find nothing to finish.
  await expect(page.locator('html')).toHaveAttribute('data-appearance', appearance);
  // Finish all transitions, because texts have too little contrast while their colours change.
  await page.evaluate(() => {
    // Only transitions are finished, because `finish` throws on an animation that repeats forever.
    for (const motion of document.getAnimations())
      if (motion instanceof CSSTransition) motion.finish();
  });
}

/**
 * Doubles the size of all texts in a narrow window. Adds letter spacing, because other machines may have wider fonts.
 */
async function setLargeText(page: Page, large: boolean): Promise<void> {
  // The large text is tested at a width of 320 pixels, so lines have both less room and longer
  // words.
  await page.setViewportSize({ width: large ? 320 : 375, height: 740 });
  // Empty strings remove the inline styles, which brings back the page's own sizes. `void` keeps
  // the style object from being sent back to the test.
  await page.evaluate(
    ([fontSize, letterSpacing]) =>
      void Object.assign(document.documentElement.style, { fontSize, letterSpacing }),
    large ? ['200%', '0.06em'] : ['', ''],
  );
}

/**
 * Expects that no part of the page is cut off. Polls, because components that measure their own width fit only after a
 * moment.
 */
async function expectToFit(page: Page, where: string): Promise<void> {
  // With `soft`, the second check still runs when the first one fails, and so do the pages after
  // it.
  const soon = expect.configure({ soft: true });
  // The main area is checked besides the document, because an element that scrolls by itself
  // doesn't make the document wider. A page without `#vl-main` is judged by the document alone.
  const isTooWide = () =>
    page.evaluate(() =>
      [document.scrollingElement, document.querySelector('#vl-main')].some(
        (element) => element && element.scrollWidth > element.clientWidth,
      ),
    );
  await soon.poll(isTooWide, where).toBe(false);
  await soon.poll(() => cutOff(page), where).toEqual([]);
}

/**
 * Expects the light appearance and text of normal size, and leaves the page that way, so a test
 * can call it again after changing something on the same page.
 */
async function expectAccessible(page: Page): Promise<void> {
  // Loading a page discards injected scripts, so axe is added on every call.
  await page.evaluate(axe);
  expect.soft(await violationsIn(page), page.url()).toEqual([]);
  expect.soft(await smallTargets(page), page.url()).toEqual([]);
  await changeAppearance(page, 'dark');
  expect.soft(await violationsIn(page), `${page.url()} in the dark`).toEqual([]);
  await changeAppearance(page, 'light');
  await setLargeText(page, true);
  await expectToFit(page, `${page.url()} in large letters`);
  await setLargeText(page, false);
}

// Triples the timeout of the tests in this file, as they visit many pages and check each one
// several times.
test.slow();

/** Opens a page, and waits until all its content has loaded. */
async function open(page: Page, path: string): Promise<void> {
  // The heading shows that the application has rendered. Without waiting for it, the network could
  // be idle just because the page hasn't asked for its data yet. It only has to be attached, so a
  // visually hidden heading is enough.
  await page.goto(path);
  await expect(page.locator('#root h1').first()).toBeAttached();
  await page.waitForLoadState('networkidle');
}

test('the public pages are accessible', async ({ page, service }) => {
  // The address of a shared conversation exists only once the service has created it, unlike the
  // fixed paths below.
  const { url: shared } = await service.share('2', { include_recording: true });
  for (const path of [
    shared,
    '/share/recent',
    '/share/demo',
    '/info',
    '/login',
    '/login?method=register',
    '/download',
    '/privacy',
    '/terms',
    '/auth/cli',
    '/nowhere',
    '/style',
    '/demo/onboarding',
    '/demo/persona',
    '/demo/summary-cards',
    '/demo/summary-cards?view=final',
    '/demo/summary-cards?view=editing',
    '/demo/summary-cards?view=reading',
    '/demo/summary-cards?view=share',
  ]) {
    await open(page, path);
    await expectAccessible(page);
  }
});

test('the pages of conferences are accessible', async ({ page }) => {
  for (const path of [
    '/meetings',
    '/meetings/harbour-day',
    '/meetings/harbour-day?view=calendar',
    '/meetings/harbour-day/guests/Inge%20Maas',
  ]) {
    await open(page, path);
    await expectAccessible(page);
  }
});

test('the settings are accessible', async ({ page, service }) => {
  await service.signIn(page);
  for (const section of ['', '/account', '/appearance', '/recording', '/notifications', '/about']) {
    await open(page, `/settings${section}`);
    await expectAccessible(page);
  }
});

test('the pages for levels, rewards and invitations are accessible', async ({ page, service }) => {
  const { accessToken } = await service.newSession();
  // Checks in on the four days before day 0 and leaves day 0 itself without a check-in, so the
  // page has days of both kinds.
  for (const day of [-4, -3, -2, -1]) {
    await service.setGrowthDay(day);
    await service.post('/growth/check-in', {}, accessToken);
  }
  await service.setGrowthDay(0);
  // Acknowledge the messages about the check-ins. Otherwise they would cover the pages.
  const unread = await page.request.get(`${service.address}/api/v1/growth/feedback`, {
    params: { unread_only: true, 'page.limit': 50 },
    headers: { Authorization: `Bearer ${accessToken}` },
  });
  for (const { feedbackId } of (await unread.json()).feedback)
    await service.post(`/growth/feedback/${feedbackId}:acknowledge`, {}, accessToken);
  await service.signIn(page);
  await page.goto('/growth');
  await page.getByText('Level, check-ins and tasks').click();
  await expectAccessible(page);
  // The current day has another position in the row on each day of the week, so check all seven.
  await setLargeText(page, true);
  // Seven consecutive days contain every weekday once. `Date.now()` runs in the test process,
  // which the page's fixed clock doesn't affect, so the offsets don't add up, and the last round
  // ends at the present day.
  for (const daysAgo of [6, 5, 4, 3, 2, 1, 0]) {
    await page.clock.setFixedTime(Date.now() - daysAgo * 86_400_000);
    // Changing the clock runs no code in the page. The event gives the page an occasion to read
    // the new date.
    await page.evaluate(() => window.dispatchEvent(new Event('focus')));
    const today = page.locator('[aria-current="date"]');
    await expect(today).toContainText('Today');
    await expectToFit(page, await today.innerText());
  }
  await setLargeText(page, false);
  await page.getByRole('button', { name: 'Check-in calendar' }).click();
  await expect(page.getByRole('table', { name: 'Check-in calendar' })).toBeVisible();
  // axe is still in the document from `expectAccessible` above, because the test has loaded no
  // other page since.
  expect.soft(await violationsIn(page)).toEqual([]);
  await open(page, '/growth/invite');
  await expectAccessible(page);
});

test('the threads with the assistant are accessible', async ({ page, service }) => {
  await service.signIn(page);
  await open(page, '/chat');
  await expectAccessible(page);
  await page.getByRole('textbox').fill('Remind me to buy sandpaper tomorrow at 5 pm');
  await page.keyboard.press('Enter');
  // Wait until the button is enabled, because `smallTargets` skips disabled controls and would not
  // measure it.
  await expect(page.getByRole('button', { name: 'Confirm' })).toBeEnabled();
  await expectAccessible(page);
});

test('the profile is accessible', async ({ page, service }) => {
  await service.signIn(page);
  for (const tab of ['activity', 'actions', 'people', 'facts']) {
    await page.goto(`/profile?tab=${tab}`);
    await expect(page.getByRole('tab', { selected: true })).toBeVisible();
    await page.waitForLoadState('networkidle');
    await expectAccessible(page);
  }
});

test('the onboarding questions are accessible', async ({ page, service }) => {
  await service.signIn(page, 'new@example.com');
  for (let place = 1; place <= 6; place += 1) {
    // `all` below doesn't wait for elements, so the question has to be visible before its groups
    // of choices are collected. The first choice in each group is enough to go on.
    await expect(page.getByText(`${place} / 6`)).toBeVisible();
    await expectAccessible(page);
    for (const choices of await page.locator('.vl-choices').all())
      await choices.getByRole('button').first().click();
    await page.locator('[data-onboarding-next]').click();
  }
  await expect(page.getByRole('button', { name: 'Get started' })).toBeVisible();
  await expectAccessible(page);
});

test('the suggestions are accessible', async ({ page, service }) => {
  await service.signIn(page);
  await page.goto('/suggestions');
  await expect(page.getByRole('button', { name: 'Review and add' }).first()).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('tab', { name: 'Words' }).click();
  await expect(page.getByRole('button', { name: /^Add words/ })).toBeVisible();
  await expectAccessible(page);
});

test('appointments and announcements are accessible', async ({ page, service }) => {
  await service.signIn(page);
  await page.goto('/schedules');
  await page.getByRole('button', { name: 'Edit Electrician at Mill Lane' }).click();
  await page.getByRole('button', { name: 'Add a reminder' }).click();
  await expectAccessible(page);
  // Discard the changes. Otherwise the next page would show a message that offers to restore them.
  await page.getByRole('button', { name: 'Cancel', exact: true }).click();
  await page.goto('/announcements');
  await page.getByRole('button', { name: /^This service runs/ }).click();
  await expect(page.getByText('Everything is kept')).toBeVisible();
  await expectAccessible(page);
});

test('knowledge and connectors are accessible', async ({ page, service }) => {
  await service.signIn(page);
  for (const path of ['/knowledge', '/enterprise/knowledge']) {
    await page.goto(path);
    await expect(page.getByRole('main').getByRole('listitem').first()).toBeVisible();
    await expectAccessible(page);
  }
  await page.goto('/chat/settings/connectors');
  await page.getByText('Use an app of your own').click();
  await expectAccessible(page);
});

test.describe('in French, which has the longest texts', () => {
  // Replaces only the locale. The phone's size and the reduced motion from the top of the file
  // still apply.
  test.use({ locale: 'fr-FR' });

  test('no page cuts off large text', async ({ page, service }) => {
    await service.signIn(page);
    for (const path of [
      '/',
      '/timeline',
      '/growth',
      '/growth/invite',
      '/knowledge',
      '/profile?tab=facts',
      '/projects/sample-mill-lane/meetings',
      '/settings/recording',
      '/settings/notifications',
      '/meetings/guide',
      '/meetings/harbour-day/manage',
      '/growthdemo',
      '/growthdemo/nature',
      '/demo/components',
      '/share/demo',
    ]) {
      await open(page, path);
      // The large text needs no undoing between pages: a newly loaded document has no inline
      // styles, so they are set again here.
      await setLargeText(page, true);
      await expectToFit(page, path);
    }
  });
});
