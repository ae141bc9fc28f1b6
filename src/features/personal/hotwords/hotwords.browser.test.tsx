/*
 * Tests the hotword section in a browser against a test service whose replies can be scripted or
 * held back, and which records the requests it gets. The tests work the section through its
 * accessible names. Direct calls to `hotwordsApi` play the part of another device, or read what
 * the service has stored. A script or a hold has to be in place before the action whose request it
 * is meant for.
 */
import { service } from '#base/testing/service.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { storeTokens } from '#transport/session/tokens.ts';
import { hotwordsApi } from './api.ts';
import { HotwordSection } from './HotwordSection.tsx';

const drawSection = () =>
  renderElement(
    <MemoryRouter>
      <HotwordSection />
    </MemoryRouter>,
  );
const field = () => page.getByRole('textbox', { name: 'A name or term you use' });
/**
 * Without `exact`, the name would also match the "Add words" button of the recommendations.
 */
const add = () => page.getByRole('button', { name: 'Add', exact: true }).click();
const phrases = async () => (await hotwordsApi.listHotwords()).map(({ phrase }) => phrase);

beforeEach(async () => {
  // Local storage keeps unsaved phrases, and would offer those of the previous test.
  localStorage.clear();
  // The clean-up below calls the service as the user, so the tokens have to be stored first.
  storeTokens(await service.signIn());
  for (const { hotword_id, etag } of await hotwordsApi.listHotwords())
    await hotwordsApi.deleteHotword(hotword_id, etag);
  await service.reset();
});

test('sends a phrase again with the same idempotency key, and another phrase with a new key', async () => {
  drawSection();
  // Fails the first two attempts. The third request, for "Agnes", goes through.
  await service.script('POST /users/me/hotwords', { status: 503 }, 2);
  const sent = async () =>
    (await service.requests()).filter(({ call }) => call === 'POST /users/me/hotwords');
  await field().fill('  Mill Lane ');
  await add();
  await expect.poll(sent).toHaveLength(1);
  // The field still holds the phrase after the failure, so a second click is enough to send it
  // again.
  await add();
  await expect.poll(sent).toHaveLength(2);
  await field().fill('Agnes');
  await add();
  await expect.element(page.getByRole('button', { name: 'Edit Agnes' })).toBeVisible();
  await expect.element(field()).toHaveValue('');
  const [first, second, third] = (await sent()).map(({ body }) => body);
  // The spaces around the typed "  Mill Lane " are not sent.
  expect(first).toMatchObject({ phrase: 'Mill Lane' });
  expect(second).toEqual(first);
  expect(third).not.toMatchObject({ idempotency: (first as { idempotency: object }).idempotency });
});

test('saves phrases one by one that are typed while the first one is being saved', async () => {
  drawSection();
  // Keeps the request for "Alder" unanswered while the other two phrases are typed.
  await service.hold('POST /users/me/hotwords');
  await field().click();
  await userEvent.keyboard('Alder{Enter}Birch{Enter}Cedar{Enter}');
  // The field has to be empty before any request is answered, so typing doesn't wait for saving.
  await expect.element(field()).toHaveValue('');
  await service.release();
  await expect.poll(phrases).toEqual(['Alder', 'Birch', 'Cedar']);
});

test("shows a phrase that another device has changed beside the user's version, which can then be saved", async () => {
  // Created before the section is drawn, so the section loads the same etag that the test uses
  // below.
  const { hotword_id, etag } = await hotwordsApi.createHotword('Agnes');
  drawSection();
  await page.getByRole('button', { name: 'Edit Agnes' }).click();
  // Gives the hotword a new etag behind the section's back. The rename that follows still sends
  // the old one and is refused.
  await hotwordsApi.updateHotword(hotword_id, 'Agnes Bell', etag);
  await userEvent.keyboard('{End} B.{Enter}');
  await expect.element(page.getByText('Agnes Bell')).toBeVisible();
  await expect.element(page.getByRole('textbox', { name: 'Edit' })).toHaveValue('Agnes B.');
  // Saves the kept text "Agnes B." once more. By now the list has been reloaded, so the request
  // carries the new etag.
  await userEvent.keyboard('{Enter}');
  await page.getByRole('button', { name: 'Delete Agnes B.' }).click();
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect.poll(phrases).toEqual([]);
});

test('removes a phrase from the list if another device deletes it while the user edits it', async () => {
  const { hotword_id, etag } = await hotwordsApi.createHotword('Agnes');
  drawSection();
  await page.getByRole('button', { name: 'Edit Agnes' }).click();
  // The row is still in edit mode with a hotword that is gone, so saving it meets a "not found"
  // failure.
  await hotwordsApi.deleteHotword(hotword_id, etag);
  await userEvent.keyboard('{End} B.{Enter}');
  await expect.element(page.getByRole('textbox', { name: 'Edit' })).not.toBeInTheDocument();
});

test('leaves the focus on the delete button if the user declines the question', async () => {
  await hotwordsApi.createHotword('Agnes');
  drawSection();
  // An open dialog hides the rest of the page from the accessibility tree, so the button is found
  // only with `includeHidden`.
  const remove = page.getByRole('button', { name: 'Delete Agnes', includeHidden: true });
  await remove.click();
  await expect.element(page.getByRole('dialog')).toBeVisible();
  // A disabled button can't take the focus, so it has to stay enabled while the question is open.
  await expect.element(remove).toBeEnabled();
  await userEvent.keyboard('{Escape}');
  await expect.element(remove).toHaveFocus();
});

test('deletes a phrase that another device has already deleted', async () => {
  const { hotword_id, etag } = await hotwordsApi.createHotword('Agnes');
  drawSection();
  await page.getByRole('button', { name: 'Delete Agnes' }).click();
  // Falls between the question and the answer. The section's own delete request then finds
  // nothing, which counts as success.
  await hotwordsApi.deleteHotword(hotword_id, etag);
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect.element(page.getByRole('button', { name: 'Edit Agnes' })).not.toBeInTheDocument();
});

test('still shows the other phrases if a phrase is added after the list has failed to load', async () => {
  await hotwordsApi.createHotword('Agnes');
  // Makes the section's first load fail, although "Agnes" is stored.
  await service.script('GET /users/me/hotwords', { status: 400 });
  drawSection();
  await expect.element(page.getByRole('button', { name: 'Try again' })).toBeVisible();
  await field().fill('Bo');
  await add();
  await expect.element(page.getByRole('button', { name: 'Edit Bo' })).toBeVisible();
  // The reply to the added phrase contains just "Bo", so "Agnes" can appear only if the list is
  // loaded again.
  await expect.element(page.getByRole('button', { name: 'Edit Agnes' })).toBeVisible();
});

test('shows no section if the service does not support hotwords', async () => {
  // With this status the hook reports `isOffered` as false, and the section renders null.
  await service.script('GET /users/me/hotwords', { status: 501 });
  const drawn = drawSection();
  await expect.poll(() => drawn.textContent).toBe('');
});

test('adds all suggested phrases at once, except those that the user leaves out', async () => {
  drawSection();
  await page.getByRole('button', { name: 'Leave out “Hartley”' }).click();
  await page.getByRole('button', { name: /^Add words/ }).click();
  await expect.element(page.getByRole('button', { name: 'Edit Mill Lane' })).toBeVisible();
  await expect.poll(phrases).toEqual(expect.arrayContaining(['Mill Lane', 'Box and Sons']));
  // Read after the poll has seen the accepted phrases, because an earlier look could pass before
  // anything was added.
  expect(await phrases()).not.toContain('Hartley');
  await page.getByRole('button', { name: 'Bring back removed words' }).click();
  // The others are hotwords by now, so "Hartley" is the one word left to add.
  await expect.element(page.getByRole('button', { name: 'Add words (1)' })).toBeVisible();
});
