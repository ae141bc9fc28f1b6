/*
 * Uses the chat page like a signed-in user: manages a thread from its first question to its
 * deletion, moves between threads with unsent text, and leaves a thread while its answer is held
 * back. The tests reuse locators such as `draft` and `more` after navigation, which works because
 * Playwright looks up the element again at each use. Most steps wait for a visible result before
 * the next one starts.
 */
import { expect, test } from './support/service.ts';

const field = { name: 'Message to the assistant' };

test('a question creates a thread that can be renamed, copied, printed, saved as a note and deleted', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/chat');
  await page.getByRole('textbox', field).fill('What did Agnes say about the ladder?');
  await page.keyboard.press('Enter');
  const answer = page.getByText('Agnes, who lends forty tools');
  await expect(answer.first()).toBeVisible();
  await expect(page).toHaveURL(/\/chat\/.+/);
  // Saving the thread as a note leads to another page, so the address is kept for the way back to
  // the thread.
  const address = page.url();
  const more = page.getByRole('button', { name: 'Thread actions' });
  await expect(page.getByRole('button', { name: 'Send', exact: true })).toBeVisible();

  await more.click();
  await page.getByRole('menuitem', { name: 'Rename' }).click();
  await page.getByRole('textbox', { name: 'Thread name' }).fill('Ladders');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('heading', { name: 'Ladders' })).toBeVisible();
  await expect(page).toHaveTitle('Ladders - Vorlane');
  await expect(page.getByRole('textbox', field)).toBeFocused();

  // Reading the clipboard from a script needs this permission, or the two checks of the copied
  // answer below would fail.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.keyboard.press('ControlOrMeta+Shift+C');
  await expect(page.getByText('Answer copied')).toBeVisible();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain('forty tools');
  // The answer is copied in two forms. `readText` above sees only the plain one, so the formatted
  // one is fetched by its type.
  const copiedLooks = page.evaluate(async () => {
    const [copied] = await navigator.clipboard.read();
    return (await copied!.getType('text/html')).text();
  });
  expect(await copiedLooks).toMatch(/<p.*forty tools/);

  const printed = () =>
    page.evaluate(() => {
      // The events are sent by hand, so no print dialog opens. The text is read between them,
      // before `afterprint` can clear the paper away.
      window.dispatchEvent(new Event('beforeprint'));
      const paper = document.querySelector('.vl-paper')?.textContent;
      window.dispatchEvent(new Event('afterprint'));
      return paper;
    });
  // The `s` flag lets the dots match line breaks too, so the name, the question and the answer
  // only have to follow each other in this order.
  await expect.poll(printed).toMatch(/Ladders.*What did Agnes say.*forty tools/s);

  await page.getByRole('button', { name: 'Save as note' }).click();
  await expect(page).toHaveURL(/\/moments\/\d+/);
  await page.goto(address);
  await more.click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(page.getByText('Thread deleted')).toBeVisible();
  await expect(page).toHaveURL(/\/chat$/);
});

test('unsent text stays in its thread when the user opens other pages or reloads', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/chat');
  const draft = page.getByRole('textbox', field);
  await draft.fill('And then we could');
  const sidebar = page.getByRole('complementary', { name: 'Sidebar' });
  await sidebar.getByRole('link', { name: 'Spring and neap tides' }).click();
  // The text typed at /chat must not show up in the thread that was opened from the sidebar. The
  // last step finds it at /chat again.
  await expect(draft).toHaveValue('');
  await draft.fill('Another thought');
  await page.reload();
  await expect(draft).toHaveValue('Another thought');
  await sidebar.getByRole('button', { name: 'Record', exact: true }).click();
  await expect(draft).toBeHidden();
  await page.goto('/chat');
  await expect(draft).toHaveValue('And then we could');
});

test('a thread shows the end of an answer that was completed while the user was on another page', async ({
  page,
  service,
}) => {
  // The window is low, so that the end of a second answer is in view only if the page has scrolled
  // to it.
  await page.setViewportSize({ width: 1366, height: 400 });
  await service.signIn(page);
  await page.goto('/chat');
  const draft = page.getByRole('textbox', field);
  const sources = page.getByRole('button', { name: 'Sources (1)' });
  const answering = page.getByRole('link', { name: 'Answering' });
  await draft.fill('What did Agnes say about the ladder?');
  await page.keyboard.press('Enter');
  await expect(sources).toBeInViewport();
  await expect(answering).toBeHidden();
  // Processing is held before the second question is sent, so the answer can't be completed until
  // the user has reached the profile page.
  await service.holdProcessing();
  await draft.fill('Who carries the lathe?');
  await page.keyboard.press('Enter');
  await expect(answering).toBeVisible();
  await page.getByRole('link', { name: 'Profile' }).click();
  await expect(page.getByRole('heading', { name: 'Profile' })).toBeVisible();
  await expect(answering).toBeVisible();
  await service.release();
  await expect(answering).toBeHidden();
  await page.goBack();
  // Each of the two answers has its own button for sources, so a count of two shows that the
  // second answer is complete.
  await expect(sources).toHaveCount(2);
  await expect(sources.last()).toBeInViewport();
});
