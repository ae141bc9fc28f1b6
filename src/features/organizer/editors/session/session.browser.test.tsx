/*
 * Runs the session editor dialog in a browser against the test service, and checks what the
 * service has stored afterwards. Each test signs in and resets the service, opens the dialog
 * through `open`, and then works with the fields as a user would. Lost responses, held requests
 * and changes by others are produced with `service` or by direct API calls while the dialog is
 * open. A finished save is recognised by a call to the shared `close` mock.
 */
import { service } from '#base/testing/service.ts';
import { useState } from 'react';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { organizerApi, programmeApi } from '#models/conferences/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { SessionEditorDialog } from './SessionEditorDialog.tsx';

const slug = 'harbour-day';
const close = vi.fn();

/**
 * Reads the stored state again on each call, so it serves both as input for the dialog and as
 * proof of what a save has left in the service.
 */
async function readProgramme() {
  const { items } = await organizerApi.listMyConferences();
  const { conference_id } = items.find((each) => each.slug === slug)!;
  const { conference, venues } = await organizerApi.getOrganizerConference(conference_id);
  const { items: sessions } = await programmeApi.listOrganizerConferenceSessions(conference_id);
  return { conference_id, conference, venues, sessions };
}

type Programme = Awaited<ReturnType<typeof readProgramme>>;

/**
 * Keeps the open state as a real page would, so that closing also removes the dialog. The mock
 * alone would leave it on the screen.
 */
function Editor({ target, programme }: { target: string; programme: Programme }) {
  const [isOpen, setOpen] = useState(true);
  return (
    <SessionEditorDialog
      open={isOpen}
      conference={programme.conference}
      venues={programme.venues}
      shownSessions={programme.sessions.slice(0, 1)}
      target={target}
      onChanged={async () => {}}
      onClose={() => {
        close();
        setOpen(false);
      }}
    />
  );
}

/** Opens the editor on a page that has loaded only the first session. The next request to `heldCall` has to wait. */
async function open(target: string, heldCall?: string) {
  const programme = await readProgramme();
  // Comes after `readProgramme`, which lists the sessions too and would otherwise be the request
  // that waits.
  if (heldCall) await service.hold(heldCall);
  const element = (
    <ToastProvider>
      <Editor target={target} programme={programme} />
    </ToastProvider>
  );
  // The path `*` matches the router's initial location, so the editor is rendered without a route
  // of its own.
  renderElement(<RouterProvider router={createMemoryRouter([{ path: '*', element }])} />);
}

/**
 * Locators search the page each time they are used, so they can be created before anything is
 * rendered.
 */
const title = page.getByLabelText('Title', { exact: true }).first();
const save = page.getByRole('button', { name: 'Save' });

beforeEach(async () => {
  resetSession();
  storeTokens(await service.signIn());
  await service.reset();
  // The mock is shared by all tests, and several of them expect exactly one call.
  close.mockClear();
});

test("doesn't create a session twice if the response was lost, and keeps the latest title", async () => {
  await open('new');
  await title.fill('Kots');
  await save.click();
  // Without a start `formOfDraft` returns undefined, so the first click saves nothing and leads to
  // the missing field.
  await expect.element(page.getByLabelText('Starts').last()).toHaveFocus();
  await page.getByLabelText('Starts').last().fill('10:00');
  // The client itself repeats the request, so each of its attempts must fail.
  await service.script('POST */sessions', { drop: 'answer' }, 99);
  await save.click();
  await expect.element(page.getByText(/^Couldn’t save/)).toBeVisible();
  // Ends the scripted failures, 99 of which were allowed, so that the next save gets its response.
  await service.reset();
  await title.fill('Knots');
  await save.click();
  await expect.poll(() => close.mock.calls.length).toBe(1);
  const titles = (await readProgramme()).sessions.map((session) => session.title);
  // The pattern matches both "Kots" and "Knots". A second session or an outdated title would
  // therefore show up in the list.
  expect(titles.filter((each) => /^Kn?ots$/.test(each))).toEqual(['Knots']);
});

test('lets the organizer write before the other sessions have loaded', async () => {
  await open('new', 'GET */sessions');
  await expect.element(title).toHaveFocus();
  await title.fill('Knots and bends');
  // The title was typed while the list was held, so the arriving sessions must not replace the
  // draft.
  await service.release();
  await page.getByLabelText('Add a speaker from another session').selectOptions('wim-aalders');
  await expect.element(title).toHaveValue('Knots and bends');
});

test('asks for the name of a speaker before saving, and leaves out empty rows', async () => {
  await open('new');
  await title.fill('Sails');
  await page.getByLabelText('Starts').last().fill('10:00');
  const add = page.getByRole('button', { name: 'Add', exact: true });
  await add.click();
  await add.click();
  const name = page.getByRole('textbox', { name: 'Name', exact: true }).first();
  // Only the first of the two rows gets an affiliation, which makes its name required.
  // `formOfDraft` would otherwise drop the row with the text in it.
  await page.getByRole('textbox', { name: 'Organization' }).first().fill('Sail loft');
  await save.click();
  await expect.element(name).toHaveFocus();
  expect(close).not.toHaveBeenCalled();
  await name.fill('Flora');
  await save.click();
  await expect.poll(() => close.mock.calls.length).toBe(1);
  const saved = (await readProgramme()).sessions.find((session) => session.title === 'Sails');
  // Exactly one speaker is expected: the second row was never filled in, so it is not sent.
  expect(saved?.speakers).toEqual([expect.objectContaining({ affiliation: 'Sail loft' })]);
});

test('keeps the text that was typed into a session if somebody else deletes the session', async () => {
  const { conference_id } = await readProgramme();
  const { session_id, etag } = await programmeApi.createConferenceSession(
    conference_id,
    { title: 'Masts', starts_at: new Date().toISOString() },
    crypto.randomUUID(),
  );
  await open(String(session_id));
  await page.getByLabelText('Track', { exact: true }).fill('Tall things');
  // The deletion follows the typing, so the dialog still holds a session that no longer exists
  // when it saves.
  await programmeApi.deleteConferenceSession(conference_id, session_id, etag);
  await save.click();
  await page.getByRole('button', { name: 'Bring in their changes' }).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await expect.element(page.getByText('What you wrote hasn’t been saved')).toBeVisible();
  await expect.element(page.getByText('Tall things')).toBeVisible();
});

test("doesn't report a conflict if the response to the user's own change was lost", async () => {
  const { conference_id } = await readProgramme();
  const { session_id } = await programmeApi.createConferenceSession(
    conference_id,
    { title: 'Masts', starts_at: new Date().toISOString() },
    crypto.randomUUID(),
  );
  await open(String(session_id));
  await title.fill('Sails');
  await service.script('PUT *', { drop: 'answer' }, 99);
  // Holds back the reading that follows a failed save, so that the session can be published before
  // the form gets the latest version.
  await service.hold('GET */sessions');
  await save.click();
  await expect.element(page.getByText(/^Couldn’t save/)).toBeVisible();
  await programmeApi.publishConferenceSession(conference_id, session_id, true, '2');
  await service.reset();
  // Waits until the form shows the version that was read again. A click before that would save on
  // top of the outdated one.
  await expect.element(page.getByText('Published', { exact: true })).toBeVisible();
  await save.click();
  await expect.poll(() => close.mock.calls.length).toBe(1);
});
