import { expect, test } from './support/service.ts';

test('the keyboard alone leads from a shortcut to a moment, and back to where the user was', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // The sidebar has read its own list, whose recordings are found first.
  await expect(page.getByRole('link', { name: 'Car park' })).toBeVisible();
  const link = page.getByRole('link', { name: 'Skip to main content' });
  await page.keyboard.press('Tab');
  await expect(link).toBeFocused();
  const field = page.getByRole('combobox', { name: 'Command palette' });
  await page.keyboard.press('ControlOrMeta+K');
  await expect(field).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(link).toBeFocused();

  await page.keyboard.press('ControlOrMeta+K');
  const commands = page.getByRole('group', { name: 'Commands' });
  await expect(commands.getByRole('option')).toHaveCount(8);
  await page.keyboard.type('nobody ever said this');
  await expect(page.getByRole('option')).toHaveText(['Ask in a new thread: nobody ever said this']);
  await page.keyboard.press('ControlOrMeta+A');
  await page.keyboard.type('TIDES');
  await expect(page.getByRole('option')).toHaveCount(2);
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('ArrowUp');
  // From the side of the recordings, these come first.
  await expect(page.getByRole('option', { selected: true })).toContainText('how tides work');
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/\/moments\/\d+$/);
  await expect(field).toBeHidden();

  await page.keyboard.press('ControlOrMeta+K');
  await expect(field).toHaveValue('');
});

test('a newcomer finds each page by the words for what it is about', async ({ page, service }) => {
  await service.signIn(page);
  await expect(page.locator('#vl-main')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+K');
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

test('whoever types before the palette has loaded finds the words in its field', async ({
  page,
  service,
}) => {
  const held: (() => void)[] = [];
  await page.route(/PaletteDialog/, async (route) => {
    await new Promise<void>((resolve) => held.push(resolve));
    await route.continue();
  });
  await service.signIn(page);
  await expect(page.locator('#vl-main')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+K');
  await page.keyboard.type('tides');
  await expect.poll(() => held.length).toBeGreaterThan(0);
  for (const goOn of held) goOn();
  const field = page.getByRole('combobox');
  await expect(field).toBeFocused();
  await page.keyboard.type('!');
  await expect(field).toHaveValue('tides!');
});

test('who finds nothing among the titles looks for the same words in everything', async ({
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
  await expect(page).toHaveURL(/\/moments\/\d+$/);
  await page.goBack();
  await expect(page.getByRole('searchbox')).toHaveValue('wednesday');
});

test('only the answer to the last query shows, and a failed search is not taken for an empty one', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // The sidebar has read its own list.
  await expect(page.getByRole('link', { name: 'Car park' })).toBeVisible();
  await page.keyboard.press('ControlOrMeta+K');
  const field = page.getByRole('combobox', { name: 'Command palette' });
  await expect(field).toBeFocused();
  await service.hold('GET /moments');
  const asked = page.waitForRequest(/moments.*query=moon/);
  const late = page.waitForResponse(/moments.*query=moon/);
  // Both words are only in transcripts, so nobody but the service finds them.
  await field.fill('moon');
  await asked;
  await field.fill('wednesday');
  const found = [/Why reservations get abandoned/];
  await expect(page.getByRole('option')).toHaveText(found);
  await service.release();
  await (await late).finished();
  // Long enough for a wrong answer to show.
  await page.waitForTimeout(300);
  await expect(page.getByRole('option')).toHaveText(found);

  // Nobody knows whether there is nothing when the search fails.
  // The sidebar looks for new recordings now and then, and may be the first to ask.
  await service.script('GET /moments', { status: 500 }, 2);
  await field.fill('xylophone');
  await expect(page.getByText('Couldn’t load')).toBeVisible();
  await expect(page.getByText('No matches')).toBeHidden();
});

test.describe('in another language', () => {
  test.use({ locale: 'zh-CN' });

  test('pages and commands are found by their own words and by the English ones', async ({
    page,
    service,
  }) => {
    await service.signIn(page);
    await expect(page.locator('#vl-main')).toBeVisible();
    await page.keyboard.press('ControlOrMeta+K');
    for (const [title, ...searches] of [
      ['外观与语言', '外观', '语言', 'appearance', 'language'],
      ['意见反馈', '反馈', 'feedback'],
      ['退出登录', '退出', '登出', 'sign out'],
    ]) {
      for (const words of searches) {
        await page.getByRole('combobox').fill(words);
        await expect(page.getByRole('option', { name: title })).toBeVisible();
      }
    }
    await page.getByRole('option', { name: '退出登录' }).click();
    await expect(page.getByRole('dialog', { name: '退出登录' })).toBeVisible();
  });
});
