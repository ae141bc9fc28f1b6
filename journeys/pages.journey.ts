/*
 * Checks what the pages have in common: titles, focus and announcements, the error for unknown
 * addresses, links that open in new tabs, and the state that survives a reload or going back. The
 * tests sign in, move through the sidebar, direct addresses or the browser's history, and then
 * compare what is shown with what was left. Many searches are limited to the main area or the
 * sidebar, because both can contain a link with the same name.
 */
import { expect, test } from './support/service.ts';

test('every page sets the title of the window, and takes the focus and is read aloud when it opens', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const sidebar = page.getByRole('complementary');
  // Finds the live region by its text. Regions that are hidden from screen readers don't match, so
  // a visible result also means that the title can be read aloud.
  const announcement = (title: string) => page.getByRole('status').filter({ hasText: title });
  await expect(page).toHaveTitle('Record - Vorlane');
  // The first page after loading leaves the focus on the body. Only the later changes of page move
  // it to the main area.
  await expect(page.locator('body')).toBeFocused();

  await sidebar.getByRole('link', { name: 'Car park' }).click();
  await expect(announcement('Car park')).toBeVisible();
  await expect(page).toHaveTitle('Car park - Vorlane');
  await expect(page.locator('#vl-main')).toBeFocused();
  await sidebar.getByRole('link', { name: 'All recordings' }).click();
  await expect(announcement('Recordings')).toBeVisible();
  await expect(page).toHaveTitle('Recordings - Vorlane');
  await expect(page.locator('#vl-main')).toBeFocused();

  // On a phone, the sidebar is a dialog, which hides the rest of the page from screen readers.
  await page.setViewportSize({ width: 390, height: 844 });
  await page.getByRole('button', { name: 'Expand sidebar' }).click();
  await page.getByRole('dialog').getByRole('link', { name: 'Profile' }).click();
  // The announcement has to come through although the page was hidden behind the dialog when the
  // link was clicked. It would be lost in a part of the page that is still hidden.
  await expect(announcement('Profile')).toBeVisible();
  await expect(page.getByRole('dialog')).toBeHidden();
});

test('an unknown address shows an error, which has the frame only for signed-in users', async ({
  page,
  service,
}) => {
  await page.goto('/nowhere');
  await expect(page).toHaveTitle('Page not found - Vorlane');
  // Without a session, the error stands alone. The signed-in user below gets it with the sidebar,
  // which must still lead to other pages.
  await expect(page.getByRole('complementary')).toBeHidden();
  await page.getByRole('link', { name: 'Back to home' }).click();
  // The sign-in page focuses its first field itself. The focus must stay there.
  await expect(page.getByRole('textbox', { name: 'Email or phone number' })).toBeFocused();

  await service.signIn(page);
  await page.goto('/nowhere');
  await expect(page.getByRole('heading', { name: 'Page not found' })).toBeVisible();
  await page.getByRole('complementary').getByRole('link', { name: 'Profile' }).click();
  await expect(page.getByRole('heading', { name: 'Profile' })).toBeVisible();
});

test("the settings don't move when the user selects the section that is already shown", async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/settings');
  const name = page.getByRole('main').getByRole('heading', { name: 'Sam' });
  // Measured before the click and compared exactly afterwards, in position and size. Even a shift
  // of one pixel, for instance by a scrollbar that appears, fails the test.
  const before = await name.boundingBox();
  await page.getByRole('link', { name: 'Account and security' }).click();
  // The second measurement isn't repeated, so the change of address has to be complete first.
  await expect(page).toHaveURL(/\/settings\/account$/);
  expect(await name.boundingBox()).toEqual(before);
});

test('a page keeps its scroll position after a reload and after going back', async ({
  page,
  service,
}) => {
  // The low window makes sure that the last line of the transcript has to be scrolled to. In a
  // tall one, it could be visible without any restored position.
  await page.setViewportSize({ width: 1280, height: 500 });
  await service.signIn(page);
  const main = page.getByRole('main');
  await page
    .getByRole('complementary')
    .getByRole('link', { name: 'Why reservations get abandoned' })
    .click();
  await main.getByRole('tab', { name: 'Transcript' }).click();
  // The line is looked up again after the reload and after going back, so it is the new element
  // that has to be in view.
  const line = main.locator('[data-segment-id]').last();
  await line.scrollIntoViewIfNeeded();
  await page.reload();
  await expect(line).toBeInViewport();
  await page.getByRole('complementary').getByRole('link', { name: 'Profile' }).click();
  await expect(main.getByRole('heading', { name: 'Profile' })).toBeVisible();
  await page.goBack();
  await expect(line).toBeInViewport();
});

test('the rows of a list can also be opened in new tabs', async ({ page, context, service }) => {
  await service.signIn(page);
  const rows = [
    { list: '/timeline', name: 'Car park', address: /\/moments\/\d+$/ },
    { list: '/projects', name: /^Mill Lane workshop/, address: /\/projects\/sample-mill-lane$/ },
    { list: '/meetings', name: /^Harbour Day/, address: /\/meetings\/harbour-day$/ },
  ];
  for (const { list, name, address } of rows) {
    await page.goto(list);
    const row = page.getByRole('main').getByRole('link', { name }).first();
    // Functions and not promises, because each click may start only when its turn comes.
    // 'ControlOrMeta' is Meta on macOS and Control elsewhere.
    const clicks = [
      () => row.click({ button: 'middle' }),
      () => row.click({ modifiers: ['ControlOrMeta'] }),
    ];
    for (const click of clicks) {
      // The wait has to start before the click. A tab that opened in between would otherwise be
      // missed, and the wait would run into its timeout.
      const [tab] = await Promise.all([context.waitForEvent('page'), click()]);
      await expect(tab).toHaveURL(address);
      // Chromium may never close a tab that is still loading.
      await tab.waitForLoadState();
      await tab.close();
    }
    // The clicks must not have changed the list's own page. A row that also navigated here would
    // fail this check.
    await expect(page).toHaveURL(new RegExp(`${list}$`));
  }
});

test('a list keeps its search and filters when the user returns from an entry', async ({
  page,
  service,
}) => {
  await page.setViewportSize({ width: 390, height: 844 });
  await service.signIn(page);
  const main = page.getByRole('main');
  await page.goto('/timeline');
  await main.getByRole('searchbox').fill('tides');
  await main.getByRole('link', { name: /how tides work/ }).click();
  await expect(page).toHaveURL(/\/moments\/\d+$/);
  // This returns through a link on the page and not through the history, so the search must be
  // kept in both cases.
  await main.getByRole('link', { name: 'Recordings' }).click();
  await expect(main.getByRole('searchbox')).toHaveValue('tides');
  await expect(main.getByRole('link', { name: 'Car park' })).toBeHidden();
  await page.getByRole('button', { name: 'Choose a day' }).click();
  await page.getByRole('button', { name: 'Previous month' }).click();
  // The space and the comma exclude 11, 21 and 31. Every month has a first day, so the test
  // doesn't depend on the date.
  await page.getByRole('button', { name: / 1, / }).click();
  const nothing = main.getByText(/^None of .* from .* contains “tides”/);
  await expect(nothing).toBeVisible();
  // goto() loads a whole new document, so the search and the day can't survive in the memory of
  // the page alone.
  await page.goto('/projects');
  await page.goBack();
  await expect(nothing).toBeVisible();

  await page.goto('/knowledge');
  await main.getByRole('button', { name: /^Tool library/ }).click();
  await main.getByRole('searchbox').fill('Agnes');
  await main.getByRole('link', { name: /Agnes/ }).click();
  await expect(page).toHaveURL(/\/timeline\?id=\d+$/);
  await page.goBack();
  // Two things have to return together: the project that was opened within the knowledge page, and
  // the search inside it.
  await expect(main.getByRole('heading', { name: 'Tool library' })).toBeVisible();
  await expect(main.getByRole('searchbox')).toHaveValue('Agnes');

  await page.goto('/projects');
  await main.getByRole('tab', { name: 'Mine' }).click();
  await main.getByRole('link', { name: /^Tool library/ }).click();
  // Wait until the project has redirected to its threads. Otherwise, the redirect would replace the list.
  await expect(page).toHaveURL(/\/projects\/sample-tool-library\/threads/);
  await page.goBack();
  await expect(main.getByRole('tab', { name: 'Mine', selected: true })).toBeVisible();
});
