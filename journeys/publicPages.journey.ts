/*
 * Covers the pages that can be read without an account, along with the feedback form and two
 * simulated hosts, the mini program and the mobile shell. The tests of the landing page install a
 * clock before the page loads and move it by hand, then read the state of the animation from its
 * data-phase attribute. Other tests follow the browser's history, the scroll position, or a
 * request that fails once and is then repeated.
 */
import { installHost, miniProgramPages } from './support/hosts.ts';
import { expect, test } from './support/service.ts';

test('the legal texts can be read in French, and changing between them adds no entry to the history', async ({
  page,
}) => {
  // An init script runs before the page's own scripts on every load, so the first text already
  // appears in French.
  await page.addInitScript(() => localStorage.setItem('vorlane.lang', 'fr'));
  // Gives the history a known entry before the legal texts, which the end of the test returns to.
  await page.goto('/login');
  await page.goto('/privacy');
  await page.getByRole('tab', { name: 'Conditions' }).click();
  await expect(page).toHaveURL(/\/terms$/);
  await expect(page).toHaveTitle('Conditions d’utilisation - Vorlane');
  await expect(page.getByText('31 décembre 2026')).toBeVisible();
  const ending = page.getByRole('heading', { name: 'Quand cela prend fin' });
  await expect(ending).not.toBeInViewport();
  await page.getByRole('link', { name: 'Quand cela prend fin' }).click();
  await expect(ending).toBeInViewport();
  await expect(page).toHaveURL(/\/terms#.+$/);
  await page.reload();
  await expect(ending).toBeInViewport();
  // The first step back undoes the jump to the heading, and the second must reach the login page.
  // If changing the tab had added an entry, the second step would end at the privacy text.
  await page.goBack();
  await page.goBack();
  await expect(page).toHaveURL(/\/login$/);
});

test("feedback that couldn't be sent stays in the form, and is sent together with the address of the page", async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/feedback?from=meeting');
  const dialog = page.getByRole('dialog', { name: 'Feedback' });
  const message = dialog.getByRole('textbox', { name: 'Your message' });
  // A message made of spaces counts as empty.
  await message.fill('   ');
  await dialog.getByRole('button', { name: 'Send' }).click();
  await expect(dialog.getByRole('alert')).toHaveText('Write a few words first.');

  await dialog.getByRole('button', { name: 'An idea' }).click();
  // The spaces around the words must be gone from the request that is checked below.
  await message.fill(' Colours for speakers ');
  await expect(dialog.getByRole('alert')).toBeHidden();
  await service.script('POST /feedback', { status: 503 });
  await dialog.getByRole('button', { name: 'Send' }).click();
  await expect(page.getByText('Your message wasn’t sent')).toBeVisible();
  // Set up after the failed attempt, so that it catches the second request and not the first.
  const sending = page.waitForRequest('**/feedback');
  await dialog.getByRole('button', { name: 'Send' }).click();
  // Compares only the fields listed here, so the request may carry more.
  expect((await sending).postDataJSON()).toMatchObject({
    category: 'FEEDBACK_CATEGORY_FEATURE',
    content: 'Colours for speakers',
    contact: '',
    page: '/feedback?from=meeting',
  });

  await expect(dialog).toBeHidden();
  await page.getByRole('button', { name: 'Give feedback' }).click();
  await expect(message).toHaveValue('');
  // After a successful send, the category is back at its first state too, not at “An idea”.
  await expect(dialog.getByRole('button', { name: 'A problem', pressed: true })).toBeVisible();
});

test('the download page can be loaded again after an error, and shows the available applications', async ({
  page,
  service,
}) => {
  // Just the first request fails, so the click on “Try again” gets a real answer.
  await service.script('GET /app/releases/latest', { status: 503 });
  await page.goto('/download');
  await page.getByRole('button', { name: 'Try again' }).click();
  const cards = page.getByRole('main').getByRole('listitem');
  await expect(cards.filter({ hasText: 'Android' })).toContainText('Coming soon');
  await page.getByRole('link', { name: 'Open' }).click();
  await expect(page).toHaveURL(/\/login$/);
});

test("the mini program, which can't download files, offers a link to copy", async ({
  page,
  service,
}) => {
  await installHost(page, 'installMiniProgram');
  await page.goto('/download');
  await page.getByRole('button', { name: 'Copy download link' }).click();
  await expect(page.getByRole('status').filter({ hasText: 'Copied' })).toBeVisible();
  // The address is itself a value in a query, so its colons and slashes must be encoded, as %3A
  // and %2F.
  const link = encodeURIComponent(`${service.address}/download`);
  expect(await miniProgramPages(page)).toContain(`/pages/web/copy-text/index?text=${link}`);
});

test('the landing page shows how speech becomes a summary, and pauses while the pointer is over it', async ({
  page,
}) => {
  // Installed before the page loads, so that the animation's timers follow this clock.
  await page.clock.install();
  await page.goto('/info');
  const scene = page.getByRole('figure').first();
  await scene.hover();
  await expect(scene.getByText('Agreed?')).toBeVisible();
  // Under the pointer, the scene still runs from “live” to “recap”, but then stays there: ten more
  // seconds change nothing. Once the pointer has left, eight seconds are enough for it to start
  // again.
  await page.clock.runFor(10_000);
  await expect(scene).toHaveAttribute('data-phase', 'recap');
  await page.clock.runFor(10_000);
  await expect(scene).toHaveAttribute('data-phase', 'recap');
  await page.mouse.move(0, 0);
  await page.clock.runFor(8000);
  await expect(scene).toHaveAttribute('data-phase', 'live');
});

test('the animations of the landing page can be paused, and start paused if the user prefers reduced motion', async ({
  page,
}) => {
  await page.clock.install();
  await page.goto('/info');
  const scene = page.getByRole('figure').first();
  await scene.scrollIntoViewIfNeeded();
  await expect(scene.getByText('Agreed?')).toBeVisible();
  await scene.getByRole('button', { name: 'Pause' }).click();
  // Twenty seconds would be more than enough to reach “recap”, as the ten seconds after “Play”
  // show. Staying at “live” proves the pause.
  await page.clock.runFor(20_000);
  await expect(scene).toHaveAttribute('data-phase', 'live');
  await scene.getByRole('button', { name: 'Play' }).click();
  await page.clock.runFor(10_000);
  await expect(scene).toHaveAttribute('data-phase', 'recap');

  await page.emulateMedia({ reducedMotion: 'reduce' });
  // The page loads again with the preference already set. It must then offer “Play” and stay at
  // “recap” although the clock runs on.
  await page.reload();
  await expect(scene.getByRole('button', { name: 'Play' })).toBeVisible();
  await page.clock.runFor(20_000);
  await expect(scene).toHaveAttribute('data-phase', 'recap');
});

test('the animations of the landing page keep their height, even after a change of language', async ({
  page,
}) => {
  await page.clock.install();
  await page.goto('/info');
  const scene = page.getByRole('figure').first();
  await scene.hover();
  // Lets the animation get under way, so that the language changes in the middle of it.
  await page.clock.runFor(3000);
  await page.getByRole('button', { name: 'Language' }).click();
  await page.getByRole('menuitemradio', { name: 'Français' }).click();
  // Using the menu moved the pointer away, so it has to return to the scene.
  await scene.hover();
  await expect(scene.getByText('prochaine version. D’accord')).toBeVisible();
  // Measured while the French text is being spoken, and compared with the height in the “recap”
  // phase. The two must be exactly equal.
  const { height } = (await scene.boundingBox())!;
  await page.clock.runFor(10_000);
  await expect(scene).toHaveAttribute('data-phase', 'recap');
  expect((await scene.boundingBox())!.height).toBe(height);
});

test('in the mobile shell, the landing page offers signed-in users the application but no download', async ({
  page,
  service,
}) => {
  await installHost(page, 'installMobileShell');
  await service.signIn(page);
  // While this request is held, the links to the application must already be there, so the page
  // can't be waiting for its answer.
  await service.hold('POST /auth/refresh');
  await page.goto('/info');
  await expect(page.getByRole('link', { name: 'Open Vorlane' })).toHaveCount(3);
  await service.release();
  await expect(page.getByRole('link', { name: 'Download' })).toBeHidden();
  await page.getByRole('link', { name: 'Open Vorlane' }).last().click();
  await expect(page).toHaveURL(/\/$/);
});

test('a page opens at its top, and going back restores the scroll position', async ({ page }) => {
  // The window is so low that the download link and the top of the page need different scroll
  // positions.
  await page.setViewportSize({ width: 390, height: 240 });
  await page.goto('/download');
  // Without exact, the name would also match other links that contain the word.
  const brand = page.getByRole('link', { name: 'Vorlane', exact: true });
  await brand.click();
  const download = page.getByRole('link', { name: 'Download' });
  await download.click();
  // Only waits for the new page to be rendered. The next check tells whether it is shown from the
  // top.
  await expect(page.getByRole('heading', { name: 'Download Vorlane' })).toBeAttached();
  await expect(brand).toBeInViewport();
  await page.goBack();
  await expect(download).toBeInViewport();
});
