/*
 * Drives the sidebar in a browser: its width, the forms it takes in smaller windows, and the
 * recordings, threads and projects listed in it. The tests sign in through the service fixture,
 * and openWork adds the step that shows threads and projects. Elements are found by role and
 * accessible name, so a changed label breaks the tests that use it. Where a test needs a refusal
 * or a delay, it arranges this on the service before the key press that sends the request.
 */
import type { Page } from '@playwright/test';
import { expect, type JourneyService, test } from './support/service.ts';

const sidebarOf = (page: Page) => page.getByRole('complementary', { name: 'Sidebar' });

/** Signs in, and shows the threads and projects in the sidebar. */
async function openWork(page: Page, service: JourneyService) {
  await service.signIn(page);
  const sidebar = sidebarOf(page);
  // Without exact, the name would match any button whose label merely contains “work”, and a click
  // on several matches fails.
  await sidebar.getByRole('button', { name: 'Work', exact: true }).click();
  return sidebar;
}

test('the sidebar keeps its width after a reload, and stays collapsed', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const sidebar = sidebarOf(page);
  // Measures afresh on each call, so that expect.poll can repeat it. A hidden sidebar has no box,
  // and the call then throws.
  const width = async () => (await sidebar.boundingBox())!.width;
  const handle = sidebar.getByRole('separator', { name: 'Resize sidebar' });
  await handle.hover();
  await page.mouse.down();
  // The steps send three moves instead of one jump, so the drag passes through points on the way.
  // With the pointer at 310, a width between 300 and 320 is accepted, which allows for where the
  // handle was gripped.
  await page.mouse.move(310, 300, { steps: 3 });
  await page.mouse.up();
  await expect.poll(width).toBeGreaterThan(300);
  const dragged = await width();
  expect(dragged).toBeLessThan(320);
  // The mouse button is up by now, so this move must not resize anything. It shows that the drag
  // ended with the release.
  await page.mouse.move(900, 300);
  expect(await width()).toBe(dragged);

  await handle.focus();
  await page.keyboard.press('ArrowLeft');
  // One arrow key press takes off 16 pixels: a dragged width of 310 becomes 294.
  await expect.poll(width).toBe(dragged - 16);
  await page.keyboard.press('End');
  // Nothing waits between End and the reload, so the new width must be stored at once to survive
  // as 360px.
  await page.reload();
  await expect(sidebar).toHaveCSS('width', '360px');

  await page.keyboard.press('ControlOrMeta+B');
  await expect(sidebar).toHaveCSS('width', '52px');
  await page.reload();
  await expect(sidebar).toHaveCSS('width', '52px');
  await sidebar.getByRole('button', { name: 'Expand sidebar' }).click();
  // The collapsed width of 52px must not replace the stored 360px, or the sidebar would open at
  // the wrong size here.
  await expect(sidebar).toHaveCSS('width', '360px');
});

test('in a narrow window, the sidebar covers the page only while it is used', async ({
  page,
  service,
}) => {
  await page.setViewportSize({ width: 900, height: 700 });
  await service.signIn(page);
  const sidebar = sidebarOf(page);
  const expand = page.getByRole('button', { name: 'Expand sidebar' });
  const main = page.getByRole('main');
  await expect(expand).toBeVisible();
  // Measured while the sidebar is collapsed. The same box after the expansion proves that the
  // sidebar lies over the page and doesn't push it aside.
  const room = await main.boundingBox();

  await expand.click();
  await expect(sidebar).toHaveCSS('width', '260px');
  expect(await main.boundingBox()).toEqual(room);
  await page.keyboard.press('Escape');
  await expect(expand).toBeFocused();

  const review = page.getByRole('region', { name: 'Review panel' });
  await page.keyboard.press('ControlOrMeta+Alt+B');
  await expect(review).toBeVisible();
  // The sidebar now lies open together with the panel. Each Escape may close only one of them, the
  // one opened last, so the panel must outlive the first press.
  await page.keyboard.press('ControlOrMeta+B');
  await expect(sidebar).toHaveCSS('width', '260px');
  await page.keyboard.press('Escape');
  await expect(sidebar).toHaveCSS('width', '52px');
  await expect(review).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(review).toBeHidden();

  await expand.click();
  await sidebar.getByRole('link', { name: 'Car park' }).click();
  await expect(page).toHaveURL(/\/moments\/\d+$/);
  // This button is back only when the sidebar has collapsed again, so following a link must also
  // close the overlay.
  await expect(expand).toBeVisible();

  await page.setViewportSize({ width: 390, height: 800 });
  await expand.click();
  // At a width of 390 the sidebar is a dialog, so sidebarOf, which looks for the complementary
  // role, can't be used for it.
  const sheet = page.getByRole('dialog', { name: 'Sidebar' });
  await sheet.getByRole('link', { name: 'All recordings' }).click();
  await expect(page).toHaveURL(/\/timeline$/);
  await expect(sheet).toBeHidden();

  await page.setViewportSize({ width: 1280, height: 800 });
  // Nobody pressed a button for this: once there is room, the sidebar stands open again. Being
  // collapsed in a narrow window must not count as the user's choice.
  await expect(sidebar).toHaveCSS('width', '260px');
});

test('after a recording is deleted in the sidebar, its page closes', async ({ page, service }) => {
  await service.signIn(page);
  const sidebar = sidebarOf(page);
  const row = sidebar.getByRole('listitem').filter({ hasText: 'Car park' });
  await row.getByRole('link').click();
  await expect(page).toHaveURL(/\/moments\/\d+$/);
  await row.getByRole('button', { name: 'Delete' }).click();
  // The question has a Delete button of its own. Searching inside the dialog keeps it apart from
  // the one in the row.
  const question = page.getByRole('dialog');
  await question.getByRole('button', { name: 'Delete' }).click();
  await expect(page).toHaveURL(/\/timeline$/);
  await expect(row).toHaveCount(0);
  await page.reload();
  // Wait for another recording first. Straight after the reload the list may still be empty, and a
  // count of zero would then prove nothing.
  await expect(sidebar.getByRole('link', { name: 'Evening class: how tides work' })).toBeVisible();
  await expect(row).toHaveCount(0);
});

test('a thread can be renamed in the sidebar with the keyboard alone', async ({
  page,
  service,
}) => {
  const sidebar = await openWork(page, service);
  // A page that has just opened takes the focus, which would close the menu.
  await expect(page.getByRole('textbox', { name: 'Message to the assistant' })).toBeFocused();
  await sidebar.getByRole('link', { name: 'Spring and neap tides' }).press('Shift+F10');
  await page.getByRole('menuitem', { name: 'Rename' }).press('Enter');
  // The keyboard types into whatever has the focus, so the field must have it before the first
  // letter.
  await expect(sidebar.getByRole('textbox')).toBeFocused();
  await page.keyboard.type('When the moon pulls');
  // Start listening before Enter, or a quick answer could be missed. It is awaited before the
  // reload, which could otherwise cut off the request.
  const stored = page.waitForResponse(/:rename$/);
  await page.keyboard.press('Enter');
  const renamed = sidebar.getByRole('link', { name: 'When the moon pulls' });
  await expect(renamed).toBeFocused();
  await stored;
  await page.reload();
  await expect(renamed).toBeVisible();
});

test('a project whose name is taken can be created with another name', async ({
  page,
  service,
}) => {
  const sidebar = await openWork(page, service);
  await sidebar.getByRole('button', { name: 'New project' }).click();
  const name = sidebar.getByRole('textbox', { name: 'New project' });
  // The refusal comes from this script, not from an existing project called “Lathe”. It serves one
  // request, so the second name goes through.
  await service.script('POST /projects', { status: 409 });
  await name.fill('Lathe');
  await name.press('Enter');
  await expect(sidebar.getByRole('alert')).toBeVisible();
  await expect(name).toBeFocused();
  await name.fill('The big lathe');
  await name.press('Enter');
  await expect(page).toHaveURL(/\/projects\/[\w-]+\/threads$/);
  await expect(name).toBeHidden();
  const project = sidebar.getByRole('button', { name: 'The big lathe', exact: true });
  await expect(project).toHaveAttribute('aria-expanded', 'true');
});

test('a new project does not open if the user has gone elsewhere before it is created', async ({
  page,
  service,
}) => {
  const sidebar = await openWork(page, service);
  await sidebar.getByRole('button', { name: 'New project' }).click();
  const name = sidebar.getByRole('textbox', { name: 'New project' });
  // The request stays unanswered until release(), which gives the test time to move to the
  // profile.
  await service.hold('POST /projects');
  await name.fill('Late');
  await name.press('Enter');
  await sidebar.getByRole('link', { name: 'Profile' }).click();
  await expect(page).toHaveURL(/\/profile$/);
  await service.release();
  // This message shows that the answer has arrived. Without it, the last check could pass before
  // the page had a chance to leave the profile.
  await expect(page.getByText('Project created')).toBeVisible();
  await expect(page).toHaveURL(/\/profile$/);
});

test('after a press on “New thread”, the user can type at once, even in an empty thread', async ({
  page,
  service,
}) => {
  const sidebar = await openWork(page, service);
  const question = page.getByRole('textbox', { name: 'Message to the assistant' });
  await expect(question).toBeFocused();
  // all() takes the buttons present at this moment and doesn't wait for more, so the page must
  // have opened first.
  for (const row of await sidebar.getByRole('button', { name: 'New thread', exact: true }).all()) {
    await row.click();
    await expect(question).toBeFocused();
  }
});

test.describe('on a touch screen', () => {
  // tap() fails in a context without hasTouch.
  test.use({ hasTouch: true, isMobile: true, viewport: { width: 375, height: 667 } });

  test("a row of the sidebar doesn't change when it is focused", async ({ page, service }) => {
    await service.signIn(page);
    await page.getByRole('button', { name: 'Expand sidebar' }).tap();
    const row = page.getByRole('link', { name: 'Car park' });
    // The value is read before the focus and compared after it, so the test doesn't depend on a
    // fixed number of pixels.
    const room = await row.evaluate((link) => getComputedStyle(link).paddingRight);
    await row.focus();
    await expect(row).toHaveCSS('padding-right', room);
  });
});
