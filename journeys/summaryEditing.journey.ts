/*
 * Types into a summary, closes the page without waiting for a save, and looks for the text in a
 * new page of the same browser context.
 */
import { expect, test } from './support/service.ts';

test('text that is typed just before the page is closed is saved', async ({
  context,
  page,
  service,
}) => {
  await service.signIn(page);
  await page.getByRole('link', { name: 'Why reservations get abandoned' }).click();
  const reason = page.getByRole('group', { name: /Edit summary · Half of the lenders/ });
  await reason.click();
  await expect(page.getByRole('textbox', { name: /Edit summary/ })).toBeFocused();
  await page.keyboard.press('ControlOrMeta+A');
  // This collapses the selection to its end, so the typing appends to the text instead of
  // replacing it.
  await page.keyboard.press('ArrowRight');
  await page.keyboard.type(' Ask them.');
  const address = page.url();
  await page.close();

  const later = await context.newPage();
  await later.goto(address);
  await expect(later.getByText('any time after six” anyway. Ask them.')).toBeVisible();
});
