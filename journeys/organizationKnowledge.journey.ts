/*
 * Lets two devices edit one knowledge entry and checks that no text is lost without the user's
 * consent. The first device creates the entry and opens it, and the second one saves a change
 * meanwhile, so the first one's save meets a conflict. The user then sees the latest version, can
 * copy the own text, and saves again on top of it.
 */
import { expect, test } from './support/service.ts';

test("two users who edit the same entry don't lose their text", async ({
  openDevice,
  page,
  service,
}) => {
  await service.signIn(page);
  await page.getByRole('button', { name: 'Personal settings' }).click();
  await page.getByRole('menuitem', { name: 'Organization knowledge' }).click();
  await page.getByRole('button', { name: 'New entry' }).click();
  // The locators aren't tied to one dialog, so they serve the dialog for the new entry and the
  // later ones for editing.
  const title = page.getByRole('textbox', { name: 'Title' });
  const text = page.getByRole('textbox', { name: 'Text' });
  const save = page.getByRole('button', { name: 'Save' });
  await title.fill('Keys');
  await text.fill('Nadia has them.');
  await save.click();
  await expect(page.getByRole('listitem').filter({ hasText: 'Nadia has them.' })).toBeVisible();

  // Escape closes the dialog. The user can still copy the unsaved text.
  await page.getByRole('button', { name: 'Edit Keys' }).click();
  await text.fill('Nadia and Tomek have them.');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('button', { name: 'Copy', exact: true })).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();

  // The entry has to be opened again before the other device saves. This dialog is then based on
  // the version that is about to become outdated.
  await page.getByRole('button', { name: 'Edit Keys' }).click();
  await text.fill('Nadia and Tomek have them.');

  const other = await openDevice();
  await service.signIn(other);
  await other.goto('/enterprise/knowledge');
  await other.getByRole('button', { name: 'Edit Keys' }).click();
  await other.getByRole('textbox', { name: 'Text' }).fill('They hang in the shed.');
  await other.getByRole('button', { name: 'Save' }).click();
  // The dialog closes when the save has succeeded. Without this wait, the two saves could arrive
  // in either order, and the conflict could show up on the wrong device.
  await expect(other.getByRole('dialog')).toBeHidden();

  await save.click();
  await expect(page.getByText('Someone else has changed this entry')).toBeVisible();
  await expect(text).toHaveValue('Nadia and Tomek have them.');
  await page.getByRole('button', { name: 'Show the latest version' }).click();
  // The field now shows the other user's text, and the own text moves to the place from which it
  // can be copied.
  await expect(text).toHaveValue('They hang in the shed.');
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.getByRole('button', { name: 'Copy', exact: true }).click();
  // The clipboard is written asynchronously after the click, so its content is polled and not read
  // once.
  const kept = () => page.evaluate(() => navigator.clipboard.readText());
  await expect.poll(kept).toContain('Nadia and Tomek have them.');
  await page.getByRole('button', { name: 'Discard' }).click();

  // The held save makes the disabled field observable: nothing can be typed that the running
  // request wouldn't contain.
  await service.hold('PUT /enterprise/knowledge/*');
  await text.fill('They hang in the shed. Nadia and Tomek have them, too.');
  await save.click();
  await expect(text).toBeDisabled();
  await service.release();
  await expect(page.getByRole('dialog')).toBeHidden();
  // After a successful save, no unsaved text may be offered any more.
  await expect(page.getByRole('button', { name: 'Copy', exact: true })).toBeHidden();
  const entry = page.getByRole('listitem').filter({ hasText: 'Keys' });
  await expect(entry).toContainText('Tomek have them, too.');
});
