/*
 * Drives the knowledge page in a browser against a test service and checks what happens when
 * entries change behind its back. The test plays the colleague itself: it calls `knowledgeApi`
 * directly while the page is open. The stored tokens decide in whose name requests are made, so
 * each test stores them before it creates entries or draws the page. Entries that the page should
 * list are created before it is drawn.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { knowledgeApi } from './api.ts';
import { emptyDraft } from './draft.ts';
import EnterpriseKnowledgePage from './EnterpriseKnowledgePage.tsx';

/**
 * The only route matches any path, so the page stays drawn wherever it navigates.
 */
function drawPage(): void {
  const router = createMemoryRouter([{ path: '*', element: <EnterpriseKnowledgePage /> }]);
  renderElement(
    <ToastProvider>
      <RouterProvider router={router} />
    </ToastProvider>,
  );
}

test('reports that an edited entry was deleted elsewhere, and saves a new one at the second attempt', async () => {
  storeTokens(await service.signIn());
  const draft = { ...emptyDraft, title: 'Boats', content: 'Two' };
  // An entry left over from an earlier run would give `Edit Boats` a second match, and a click
  // needs exactly one.
  for (const left of (await knowledgeApi.listKnowledge({ query: 'Boats' })).items)
    await knowledgeApi.deleteKnowledge(left.id);
  const { id } = await knowledgeApi.createKnowledge(draft);
  drawPage();
  await page.getByRole('button', { name: 'Edit Boats' }).click();
  // Deleted only once the editor is open, so that the editor still holds an entry that no longer
  // exists.
  await knowledgeApi.deleteKnowledge(id);
  await page.getByRole('textbox', { name: 'Text' }).fill('Three');
  const save = page.getByRole('button', { name: 'Save' });
  await save.click();
  await expect.element(page.getByText("doesn't exist or was deleted")).toBeVisible();
  await save.click();
  const entry = page.getByRole('listitem').filter({ hasText: 'Boats' });
  // The deleted entry said `Two`, so `Three` shows that the edited text was saved.
  await expect.element(entry).toHaveTextContent('Three');
});

test('lets only the author of an entry change who can see it', async () => {
  storeTokens(await service.signIn('maud@example.com'));
  await knowledgeApi.createKnowledge({ ...emptyDraft, title: 'Keys', content: 'Two' });
  storeTokens(await service.signIn());
  await knowledgeApi.createKnowledge({ ...emptyDraft, title: 'Oars', content: 'Six' });
  // The id has to belong to the account that `signIn()` returns without an address, so that Oars
  // counts as this user's own entry. The cast allows a user with nothing but an id.
  useAuthStore.setState({ authed: true, user: { id: 1 } as never });
  drawPage();
  const readers = page.getByRole('combobox', { name: 'Who sees it' });
  await page.getByRole('button', { name: 'Edit Oars' }).click();
  // Also proves that the locator finds the field, without which its absence below would mean
  // nothing.
  await expect.element(readers).toBeVisible();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'Edit Keys' }).click();
  // Wait for the form of Keys first. Right after the cancelled edit there is no such field anyway,
  // so the next check could pass too early.
  await expect.element(page.getByRole('textbox', { name: 'Text' })).toHaveValue('Two');
  await expect.element(readers).not.toBeInTheDocument();
});

test('saves no public copy of an entry that its author has made private', async () => {
  const maud = await service.signIn('maud@example.com');
  const sam = await service.signIn();
  const draft = { ...emptyDraft, title: 'Lamps', content: 'Red' };
  storeTokens(maud);
  const { id, etag } = await knowledgeApi.createKnowledge(draft);
  storeTokens(sam);
  useAuthStore.setState({ authed: true, user: { id: 1 } as never });
  drawPage();
  await page.getByRole('button', { name: 'Edit Lamps' }).click();
  // The page keeps showing the public entry to sam while maud's tokens are used for this one
  // update. They are swapped back before the page saves.
  storeTokens(maud);
  await knowledgeApi.updateKnowledge(id, { ...draft, visibility: 'private' }, etag);
  storeTokens(sam);
  await page.getByRole('textbox', { name: 'Text' }).fill('Blue');
  await page.getByRole('button', { name: 'Save' }).click();
  const readers = page.getByRole('combobox', { name: 'Who sees it' });
  // The form is still open and has switched to private, so saving the text again would not publish
  // it.
  await expect.element(readers).toHaveDisplayValue('Only you');
});

test('deletes each confirmed entry, even if the one before is still being deleted', async () => {
  storeTokens(await service.signIn());
  for (const title of ['Anchor', 'Buoy'])
    await knowledgeApi.createKnowledge({ ...emptyDraft, title, content: 'Two' });
  drawPage();
  // Holds both deletions until `release`, so that Buoy is confirmed while the one of Anchor is
  // still unanswered.
  await service.script('DELETE /enterprise/knowledge/*', { held: true }, 2);
  for (const title of ['Anchor', 'Buoy']) {
    await page.getByRole('button', { name: `Delete ${title}` }).click();
    // Search within the dialog, because names match in part and `Delete` would also fit the
    // buttons in the list.
    await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  }
  await service.release();
  await expect.element(page.getByText(/^(Anchor|Buoy)$/)).not.toBeInTheDocument();
  // A row can vanish from the page without having been deleted, so ask the service too. Buoy is
  // the one confirmed while another deletion was running.
  const titles = (await knowledgeApi.listKnowledge()).items.map(({ title }) => title);
  expect(titles).not.toContain('Buoy');
});

test('confirms the deletion of an entry that a colleague has already deleted', async () => {
  storeTokens(await service.signIn());
  const { id } = await knowledgeApi.createKnowledge({
    ...emptyDraft,
    title: 'Cable',
    content: 'Two',
  });
  drawPage();
  await page.getByRole('button', { name: 'Delete Cable' }).click();
  // The dialog is already open, so the confirmed deletion meets an entry that is gone.
  await knowledgeApi.deleteKnowledge(id);
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.element(page.getByText('Deleted', { exact: true })).toBeVisible();
});
