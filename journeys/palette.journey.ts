/*
 * Checks the command palette through the browser, as a user would meet it: opened with a shortcut,
 * filled with words and left with Enter or Escape. The first tests follow the focus and the
 * selection, then the matching of pages by related words and the handover of a search from the
 * timeline. A later one controls the service's answers with hold, release and script to bring
 * about a late response and a failed one. Tests that need the sidebar to be idle wait for a
 * recording in it before they open the palette.
 */
import { expect, test } from './support/service.ts';

test('the command palette can be used with the keyboard alone, and returns the focus when it is closed', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // Wait until the sidebar has loaded its recordings, because the palette searches these first.
  await expect(page.getByRole('link', { name: 'Car park' })).toBeVisible();
  const link = page.getByRole('link', { name: 'Skip to main content' });
  // Puts the focus on a known element first, so that the check after Escape can tell that the
  // focus came back to this link and not just anywhere.
  await page.keyboard.press('Tab');
  await expect(link).toBeFocused();
  const field = page.getByRole('combobox', { name: 'Command palette' });
  await page.keyboard.press('ControlOrMeta+K');
  await expect(field).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(link).toBeFocused();

  await page.keyboard.press('ControlOrMeta+K');
  const commands = page.getByRole('group', { name: 'Commands' });
  // Before anything is typed, the group must hold exactly seven commands, so a change to that list
  // also changes this number.
  await expect(commands.getByRole('option')).toHaveCount(7);
  await page.keyboard.type('nobody ever said this');
  // An array makes toHaveText compare the whole list: the offer to ask must be the one and only
  // option.
  await expect(page.getByRole('option')).toHaveText(['Ask in a new thread: nobody ever said this']);
  // Selects the earlier query, so that the next words replace it instead of being added to it.
  await page.keyboard.press('ControlOrMeta+A');
  await page.keyboard.type('TIDES');
  await expect(page.getByRole('option')).toHaveCount(2);
  // Down and up again must end on the first of the two options, which is the one that Enter opens
  // below.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('ArrowUp');
  // Outside the threads with the assistant, the palette lists recordings first.
  await expect(page.getByRole('option', { selected: true })).toContainText('how tides work');
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/\/moments\/\d+$/);
  await expect(field).toBeHidden();

  await page.keyboard.press('ControlOrMeta+K');
  // The query “TIDES” was left by choosing a result, and must not be there when the palette opens
  // again.
  await expect(field).toHaveValue('');
});

test('the palette also finds pages by related words', async ({ page, service }) => {
  await service.signIn(page);
  await expect(page.locator('#vl-main')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+K');
  // Each pair holds a word to type and the title of the page it must find. The word isn't part of
  // the title: “folders” has to lead to “Knowledge”.
  const words = [
    ['appointments', 'Schedule'],
    ['folders', 'Knowledge'],
    ['conferences', 'My events'],
    ['level', 'Explore'],
    ['invitation', 'Invite friends'],
  ] as const;
  for (const [word, title] of words) {
    await page.getByRole('combobox').fill(word);
    await expect(page.getByRole('option', { name: title })).toBeVisible();
  }
});

test('if no title matches, the user can search everything for the same words', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/timeline');
  await page.getByRole('searchbox').fill('wednesday');
  await page.getByRole('button', { name: 'Search everything' }).click();
  await expect(page.getByRole('combobox')).toHaveValue('wednesday');
  await expect(page.getByRole('option')).toHaveText([/Why reservations get abandoned/]);
  await page.keyboard.press('Enter');
  // Only the transcript contains the word.
  await expect(page).toHaveURL(/\/moments\/\d+\?tab=transcript$/);
  await page.goBack();
  await expect(page.getByRole('searchbox')).toHaveValue('wednesday');
});

test('the palette shows only the results of the last query, and an error if the search fails', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // Wait until the sidebar has loaded its recordings. Otherwise its request would be held below.
  await expect(page.getByRole('link', { name: 'Car park' })).toBeVisible();
  await page.keyboard.press('ControlOrMeta+K');
  const field = page.getByRole('combobox', { name: 'Command palette' });
  await expect(field).toBeFocused();
  await service.hold('GET /moments');
  // Both waits are set up before the field is filled, because Playwright reports only requests and
  // responses that come after the call.
  const asked = page.waitForRequest(/moments.*query=moon/);
  const late = page.waitForResponse(/moments.*query=moon/);
  // Both words appear only in transcripts, which only the service can search.
  await field.fill('moon');
  // The first query must have left the page before the second replaces it. Otherwise there might
  // be no late response to test.
  await asked;
  await field.fill('wednesday');
  const found = [/Why reservations get abandoned/];
  // The results for “wednesday” must appear while the answer for “moon” is still held back.
  await expect(page.getByRole('option')).toHaveText(found);
  await service.release();
  // Waits until the whole body of the late response has arrived, not just its headers.
  await (await late).finished();
  // Wait long enough for a wrong result to appear.
  await page.waitForTimeout(300);
  await expect(page.getByRole('option')).toHaveText(found);

  // After a failed search, the palette must not claim that there are no matches. Fail twice, because the sidebar also
  // requests recordings from time to time.
  await service.script('GET /moments', { status: 500 }, 2);
  await field.fill('xylophone');
  await expect(page.getByText('Couldn’t load')).toBeVisible();
  await expect(page.getByText('No matches')).toBeHidden();
});

test.describe('in Chinese', () => {
  test.use({ locale: 'zh-CN' });

  test('pages are found by their Chinese and their English names', async ({ page, service }) => {
    await service.signIn(page);
    await expect(page.locator('#vl-main')).toBeVisible();
    await page.keyboard.press('ControlOrMeta+K');
    // The first entry of each row is the title and the rest are searches for it, so the first row
    // gives four searches and the second two.
    for (const [title, ...searches] of [
      ['外观与语言', '外观', '语言', 'appearance', 'language'],
      ['意见反馈', '反馈', 'feedback'],
    ]) {
      for (const words of searches) {
        await page.getByRole('combobox').fill(words);
        await expect(page.getByRole('option', { name: title })).toBeVisible();
      }
    }
  });
});
