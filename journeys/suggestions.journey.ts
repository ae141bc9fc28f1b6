/*
 * Checks in a browser that words from conversations turn into suggestions, and that a to-do found
 * in a note can be opened straight after it was added. Both tests sign in, open a page, and only
 * then create a note through the service's API. The open page therefore has to show the new
 * content without a reload. Locators search again at each use, so the same one can act on a row
 * and later prove that it is gone.
 */
import type { Page } from '@playwright/test';
import { expect, type JourneyService, test } from './support/service.ts';

/** Saves a note, as the user would on another device. */
async function note(service: JourneyService, text: string) {
  // The note gets a session of its own, so the tokens of the open page aren't used.
  const { accessToken } = await service.newSession();
  const sources = [{ type: 'SOURCE_TYPE_TEXT', text }];
  const wanted = { title: 'Note', type: 'MOMENT_TYPE_NOTE', sources };
  const { moment } = (await service.post('/moments', wanted, accessToken)) as unknown as {
    moment: { id: string };
  };
  await service.post(`/moments/${moment.id}/processing-jobs`, {}, accessToken);
}

const rowOf = (page: Page, text: string) => page.getByRole('listitem').filter({ hasText: text });

test('words from conversations appear as suggestions, which the user can accept, change or decline', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto(`${service.address}/suggestions`);
  // Once this row is visible, the list has loaded, so Brunno's row below has to reach a page that
  // is already open.
  await expect(rowOf(page, 'Add Agnes to your people?')).toBeVisible();

  const words = 'My colleague Brunno wants the Delta plan.';
  await note(service, words);
  const bruno = rowOf(page, 'Add Brunno to your people?');
  await expect(bruno).toContainText(words);
  await bruno.getByRole('button', { name: 'Review and add' }).click();
  const form = page.getByRole('dialog', { name: 'Add a person' });
  await expect(form).toContainText(words);
  // `fill` replaces the suggested name. The exact search for “Bruno” in the profile would not
  // match “Brunno”, so it proves that the changed name was saved.
  await form.getByRole('textbox', { name: 'Name' }).fill('Bruno');
  await form.getByRole('button', { name: 'Add person' }).click();
  await expect(bruno).toHaveCount(0);

  const agnes = rowOf(page, 'Add Agnes to your people?');
  await agnes.getByRole('button', { name: 'Don’t add' }).click();
  // The first click only opens a dialog, whose button has the same name. Searching inside the
  // dialog picks the one that confirms.
  await page.getByRole('dialog').getByRole('button', { name: 'Don’t add' }).click();
  await expect(agnes).toHaveCount(0);

  await page.getByRole('tab', { name: 'Words' }).click();
  await page.getByRole('button', { name: 'Leave out “Hartley”' }).click();
  await page.getByRole('button', { name: /^Add words/ }).click();
  await expect(page.getByRole('button', { name: 'Add words (0)' })).toBeVisible();

  await page.reload();
  await expect(page.getByRole('tab', { name: 'People', selected: true })).toBeVisible();
  // Wait for a remaining row first. On a list that is still loading, the count of zero below would
  // pass at once.
  await expect(rowOf(page, '阿浩')).toBeVisible();
  await expect(agnes.or(bruno)).toHaveCount(0);
  await page.goto(`${service.address}/profile?tab=people`);
  await expect(page.getByText('Bruno', { exact: true }).first()).toBeVisible();

  // Each suggestion links to the conversation in which the words were said.
  await page.goto(`${service.address}/suggestions`);
  await rowOf(page, '阿浩')
    .getByRole('button', { name: /^Sources/ })
    .click();
  await page.getByRole('link', { name: 'Open the source' }).first().click();
  await expect(page.getByRole('heading', { name: '周六去湿地观鸟' })).toBeVisible();
});

test('a to-do from a conversation can be opened right after it was added', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto(`${service.address}/timeline`);
  await note(service, 'I will grease the capstan.');
  await page.getByRole('link', { name: 'Note' }).first().click();
  await page.getByRole('button', { name: 'Add to-do' }).click();
  // Without `exact`, the name would also match longer ones that contain it, such as “Review”.
  await page.getByRole('button', { name: 'View', exact: true }).click();
  await expect(page.getByRole('tab', { name: 'Goals and to-dos', selected: true })).toBeVisible();
  await expect(page.getByText('Grease the capstan', { exact: true })).toBeVisible();
});
