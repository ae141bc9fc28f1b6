/*
 * Runs the whole page in a real browser against a test service, and checks what the user sees
 * after slow, failed or competing requests. Scripted answers are used up in the order in which
 * they were queued, and later requests get the service's own data, such as the folder "Tool
 * library" and the entry about Agnes. Held requests wait for service.release(), which lets a test
 * act in between. Direct calls of momentsApi and knowledgeFoldersApi play another device, since
 * the open page doesn't learn of them.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { comeBackLater } from '#base/testing/comeBackLater.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { momentsApi } from '#models/moments/api.ts';
import { deleteMoment } from '#models/moments/momentChanges.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { knowledgeFoldersApi } from '../api.ts';
import KnowledgePage from './KnowledgePage.tsx';

// Scripts and data left by one test would otherwise change the answers in the next.
beforeEach(async () => {
  storeTokens(await service.signIn());
  await service.reset();
});

/**
 * The path * matches whatever the address is. The toast provider wraps the router, because the
 * page reports results through toasts.
 */
function show(): void {
  const router = createMemoryRouter([{ path: '*', element: <KnowledgePage /> }]);
  renderElement(
    <ToastProvider>
      <RouterProvider router={router} />
    </ToastProvider>,
  );
}
/**
 * A string must match the whole name, so "Delete" doesn't find "Delete folder". Folder buttons
 * have their count in the name as well, so the tests find them by a pattern such as /^Ships/.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
/**
 * Locators search anew at each use, so this one serves for whichever dialog is open at that
 * moment.
 */
const dialog = page.getByRole('dialog');
const entry = (text: string) => page.getByRole('listitem').filter({ hasText: text });

/**
 * The fields in about come last and can replace the default title.
 */
const moment = (id: number, about: object = {}) => ({ id, title: `Walk ${id}`, ...about });
/**
 * One answer to GET /moments. With hasMore false, the page stops asking for further entries.
 */
const part = (moments: object[], hasMore = false) => ({
  status: 200,
  body: { moments, pageInfo: { hasMore } },
});

test('retries after failing to load more entries, and ignores a late response for the previous folder', async () => {
  await service.script('GET /moments', part([moment(901), moment(902)], true));
  show();
  await expect.element(page.getByText('2 loaded so far')).toBeVisible();
  await service.script('GET /moments', { status: 503 }, 4);
  await button('Load more').click();
  const retry = button(/Couldn’t load/);
  await expect.element(retry).toBeVisible();
  // Drops failures that are still queued, and starts the record of requests again, so the offsets
  // checked below begin with the retry.
  await service.reset();
  await service.script('GET /moments', part([moment(902), moment(903)], true));
  await retry.click();
  // Entry 902 arrives a second time but counts once, which makes three entries out of four
  // received.
  await expect.element(page.getByText('3 loaded so far')).toBeVisible();

  // Holds just the next request, so the one for the other folder can be answered first.
  await service.hold('GET /moments');
  await button('Load more').click();
  await button(/^Tool library/).click();
  await expect.element(entry('Agnes')).toBeVisible();
  // The late answer belongs to the list of all entries and must not add to the open folder, which
  // still has its two entries.
  await service.release();
  await expect.element(page.getByText('Entries: 2')).toBeVisible();
  const offsets = (await service.requests())
    .filter(({ call }) => call === 'GET /moments')
    .map(({ query }) => new URLSearchParams(query).get('page.offset'));
  // The retry starts after the 2 entries already loaded, the next part after 3 because of the
  // duplicate, and the other folder at 0.
  expect(offsets).toEqual(['2', '3', '0']);
});

test('keeps the number of loaded entries when the user returns, and shows changes by others', async () => {
  await service.script('GET /moments', part([moment(901), moment(902)], true));
  show();
  await expect.element(entry('Walk 902')).toBeVisible();
  await service.script('GET /moments', part([moment(903), moment(904)]));
  await button('Load more').click();
  await expect.element(entry('Walk 904')).toBeVisible();
  // The user has loaded 4 entries, so the refresh goes on after this part: it brings 2, and more
  // exist.
  await service.script('GET /moments', part([moment(901), moment(902)], true));
  // Somebody adds an entry between the two requests, so the last entry of the first response is also in the second.
  await service.script('GET /moments', part([moment(902), moment(904, { title: 'Ramble' })]));
  comeBackLater();
  await expect.element(entry('Ramble')).toBeVisible();
  // The second part repeats 902, and the map in readEntries keeps one entry for each id.
  expect(entry('Walk 902').elements()).toHaveLength(1);
  // Neither part of the refresh contains 903, so the refreshed list must replace the old one
  // instead of adding to it.
  await expect.element(entry('Walk 903')).not.toBeInTheDocument();
});

test('creates, renames and deletes a folder, and keeps its entries', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Moorings', knowledge: {} });
  // Fails the first creation only. The form must stay open with its name, so that the second click
  // on Create can succeed.
  await service.script('POST /knowledge/folders', { status: 400 });
  show();
  await button('New folder').click();
  // The same locator finds the field again in the form for renaming.
  const name = dialog.getByRole('textbox', { name: 'Folder name' });
  await name.fill(' Boats ');
  await dialog.getByRole('button', { name: 'Create' }).click();
  await expect.element(dialog.getByRole('alert')).toBeVisible();
  await dialog.getByRole('button', { name: 'Create' }).click();
  await expect.element(page.getByRole('heading', { name: 'Boats' })).toBeVisible();
  await expect.element(page.getByText('This folder is empty')).toBeVisible();

  await button('Rename folder').click();
  await name.fill('Ships');
  await dialog.getByRole('button', { name: 'Rename folder' }).click();
  await expect.element(page.getByRole('heading', { name: 'Ships' })).toBeVisible();

  // "Moorings" has no folder yet, so it isn't listed in the new folder that is now open.
  await button(/^All entries/).click();
  await button('Edit or move “Moorings”').click();
  await dialog.getByRole('button', { name: /^Ships/ }).click();
  await dialog.getByRole('textbox', { name: 'Name' }).fill('Anchors');
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect.element(entry('Anchors')).toHaveTextContent('Ships');

  await button(/^Ships/).click();
  await button('Delete folder').click();
  await button('Delete').click();
  // Deleting the open folder leads back to all entries, where the entry remains without a folder.
  await expect.element(entry('Anchors')).toHaveTextContent('No folder');
  expect((await knowledgeFoldersApi.listKnowledgeFolders()).map((each) => each.name)).not.toContain(
    'Ships',
  );

  await button('Edit or move “Anchors”').click();
  await dialog.getByRole('button', { name: 'Remove from knowledge' }).click();
  // The placement dialog is open too and has a button of the same name, so the confirmation is
  // found by its own name.
  await page
    .getByRole('dialog', { name: 'Remove from knowledge' })
    .getByRole('button', { name: 'Remove from knowledge' })
    .click();
  await expect.element(entry('Anchors')).not.toBeInTheDocument();
  // The moment itself still exists and has merely left the knowledge base.
  expect((await momentsApi.getMoment(id)).moment.knowledge).toBeUndefined();
});

// Both creations are answered after the user has moved on. A creation may open its folder only if
// no other form or folder has been opened since, so "Kelp" stays closed in the first case, and
// both new folders do in the second.
test.each([
  { place: 'the last one if the user waits', names: ['Kelp', 'Reeds'], heading: 'Reeds' },
  {
    place: 'none if the user has opened another folder',
    names: ['Algae', 'Moss'],
    next: /^Tool library/,
    heading: 'Tool library',
  },
])('creates two folders in a row, and opens $place', async ({ names, next, heading }) => {
  show();
  await service.script('POST /knowledge/folders', { held: true }, 2);
  for (const name of names) {
    await button('New folder').click();
    await userEvent.keyboard(`${name}{Enter}`);
    // The focus returns when the form has closed, although the request is still held, so the next
    // round can open the form again.
    await expect.element(button('New folder')).toHaveFocus();
  }
  if (next) await button(next).click();
  await service.release();
  // A folder that isn't opened must still appear in the list, which takes the reload in
  // createFolder.
  for (const name of names) await expect.element(button(new RegExp(`^${name}`))).toBeVisible();
  await expect.element(page.getByRole('heading', { name: heading })).toBeVisible();
});

test('lets nobody change a folder while its new name is being saved', async () => {
  await knowledgeFoldersApi.createKnowledgeFolder('Neap');
  show();
  await button(/^Neap/).click();
  await button('Rename folder').click();
  // Keeps the rename unfinished while the state of the buttons is checked.
  await service.hold('PATCH /knowledge/folders/*');
  await dialog.getByRole('textbox', { name: 'Folder name' }).fill('Spring');
  await userEvent.keyboard('{Enter}');
  await expect.element(button('Rename folder')).toHaveAttribute('aria-disabled', 'true');
  // A button with aria-disabled keeps the focus, whereas a truly disabled one can't hold it. A
  // keyboard user therefore stays in place after the form closes.
  await expect.element(button('Rename folder')).toHaveFocus();
  await expect.element(button('Delete folder')).toBeDisabled();
  await service.release();
  await expect.element(button('Delete folder')).toBeEnabled();
  await button('Rename folder').click();
  // The form starts with the name from the patched folder record, not with the old "Neap".
  await expect.element(dialog.getByRole('textbox')).toHaveValue('Spring');
});

test('deletes each confirmed folder, and leaves the user in the one that they have opened since', async () => {
  const names = ['Foam', 'Gale', 'Haze'];
  for (const name of names) await knowledgeFoldersApi.createKnowledgeFolder(name);
  show();
  // Holds the deletions of "Foam" and "Gale". The later one of "Haze" is answered at once.
  await service.script('DELETE /knowledge/folders/*', { held: true }, 2);
  for (const name of ['Foam', 'Gale']) {
    await button(new RegExp(`^${name}`)).click();
    await button('Delete folder').click();
    await button('Delete').click();
  }
  await button(/^Haze/).click();
  await service.release();
  await expect.element(button(/^(Foam|Gale)/)).not.toBeInTheDocument();
  // The late answers remove two folders that are no longer open, so they must not move the user
  // away from "Haze".
  await expect.element(page.getByRole('heading', { name: 'Haze' })).toBeVisible();
  await button('Delete folder').click();
  await button('Delete').click();
  // With the open folder gone, the choice falls back to id 0.
  await expect.element(button(/^All entries/)).toHaveAttribute('aria-current');
});

test('deletes a folder that another device has already deleted', async () => {
  const { id } = await knowledgeFoldersApi.createKnowledgeFolder('Gone');
  show();
  await button(/^Gone/).click();
  // Waits until the folder has loaded, so that the page still lists it when the other device
  // deletes it.
  await expect.element(page.getByText('This folder is empty')).toBeVisible();
  await knowledgeFoldersApi.deleteKnowledgeFolder(id);
  await button('Delete folder').click();
  await button('Delete').click();
  // The service can't find the folder, but the user wanted it gone, so the page treats this as a
  // success.
  await expect.element(button(/^Gone/)).not.toBeInTheDocument();
});

test('refuses to put an entry into a folder that another device has deleted', async () => {
  const { id } = await knowledgeFoldersApi.createKnowledgeFolder('Short');
  show();
  await button(/^Edit or move “Agnes/).click();
  await dialog.getByText('Short').click();
  await knowledgeFoldersApi.deleteKnowledgeFolder(id);
  await dialog.getByRole('button', { name: 'Save' }).click();
  // Here the folder is missing and not the moment, so savePlacement must not close the dialog as
  // it does for a deleted moment.
  await expect.element(dialog.getByRole('alert')).toBeVisible();
  // The dialog also stops offering the deleted folder, and the user can choose another and save
  // again.
  await expect.element(dialog.getByText('Short')).not.toBeInTheDocument();
  await dialog.getByText('Tool library').first().click();
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect.element(dialog).not.toBeInTheDocument();
});

test('removes an entry or a folder from the page if the user edits it after another device has deleted it', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Buoys', knowledge: {} });
  const folder = await knowledgeFoldersApi.createKnowledgeFolder('Sunk');
  // Part of the message for something that no longer exists.
  const gone = page.getByText('exist or was deleted');
  show();
  await button('Edit or move “Buoys”').click();
  // Unlike deleteMoment from momentChanges, this call doesn't notify the page, so the row and its
  // dialog stay until the user saves.
  await momentsApi.deleteMoment(id);
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect.element(gone).toBeVisible();
  await expect.element(entry('Buoys')).not.toBeInTheDocument();

  await button(/^Sunk/).click();
  await button('Rename folder').click();
  await knowledgeFoldersApi.deleteKnowledgeFolder(folder.id);
  await dialog.getByRole('textbox', { name: 'Folder name' }).fill('Raised');
  await dialog.getByRole('button', { name: 'Rename folder' }).click();
  // The rename can't succeed any more, so the form closes and the folder leaves the list, although
  // the request failed.
  await expect.element(dialog).not.toBeInTheDocument();
  await expect.element(button(/^Sunk/)).not.toBeInTheDocument();
});

test('removes an entry that is deleted outside the page', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Anchors', knowledge: {} });
  show();
  await expect.element(entry('Anchors')).toBeVisible();
  // Goes through momentChanges, whose deletion event makes useKnowledgeList reload without any
  // action on the page.
  await deleteMoment(id);
  await expect.element(entry('Anchors')).not.toBeInTheDocument();
});

test('keeps an entry in the folder that another device has chosen when the user renames the entry', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Ropes', knowledge: {} });
  // Runs even if an expectation fails, so the moment doesn't remain for other tests.
  onTestFinished(() => momentsApi.deleteMoment(id));
  const folder = await knowledgeFoldersApi.createKnowledgeFolder('Rigging');
  show();
  await button('Edit or move “Ropes”').click();
  // The open dialog still has the old placement, without a folder. Saving a new name must not send
  // that back, or the entry would lose "Rigging".
  await momentsApi.updateMoment(id, { knowledge: { folder_id: folder.id } });
  await dialog.getByRole('textbox', { name: 'Name' }).fill('Cables');
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect.element(entry('Cables')).toHaveTextContent('Rigging');
});

test('returns to all entries when another device deletes the open folder', async () => {
  const { id } = await knowledgeFoldersApi.createKnowledgeFolder('Lost');
  show();
  await button(/^Lost/).click();
  await expect.element(page.getByText('This folder is empty')).toBeVisible();
  await knowledgeFoldersApi.deleteKnowledgeFolder(id);
  // Returning to the page loads the folders again. The open folder is missing from them, so
  // useKnowledgeList chooses all entries.
  comeBackLater();
  await expect.element(button(/^Lost/)).not.toBeInTheDocument();
  await expect.element(entry('Agnes')).toBeVisible();
});

test('shows summaries without their formatting, and searches as soon as the user has typed', async () => {
  // Contains a heading, a list, a link, bold text and raw HTML, of which just the words may
  // remain.
  const summary = '## Tides\n\n- [High](https://example.com) **water** <img src=x>\n- low water';
  await service.script('GET /moments', part([moment(904, { summary })]));
  show();
  await expect.element(entry('High water')).toHaveTextContent(/Tides\s+High water\s+low water/);
  const row = entry('High water').element();
  // The row is itself a list item with a link, so nested ones would come from the summary.
  expect(row.querySelectorAll('h2, li li, img, a a')).toHaveLength(0);

  // The scripted answer is used up, so this search and the following ones reach the service's own
  // entries.
  await page.getByRole('searchbox').fill('forty tools');
  await expect.element(entry('Agnes')).toBeVisible();
  await expect.element(page.getByText('Entries: 1')).toBeVisible();
  await page.getByRole('searchbox').fill('nothing like it');
  await button('Clear filters').click();
  // Clearing the filters empties the search as well, which brings back both entries.
  await expect.element(page.getByText('Entries: 2')).toBeVisible();
});
