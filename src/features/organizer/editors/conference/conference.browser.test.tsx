/*
 * Mounts the conference editor dialog in a browser and drives it as a user would, to check how
 * saving waits for a cover upload. `Editor` plays the parent that owns the record, and mocks stand
 * in for closing and for toasts. The test signs in, holds back the upload, looks at the Save
 * button, releases the upload and then compares the stored conference with the first one.
 */
import { service } from '#base/testing/service.ts';
import { useState } from 'react';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { organizerApi } from '#models/conferences/api.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { createCanvas, encodeCanvas } from '#ui/image/pictures.ts';
import '#ui/styles/styles.css';
import { ToastContext } from '#ui/toast/useToast.ts';
import { ConferenceEditorDialog } from './ConferenceEditorDialog.tsx';

const close = vi.fn();
const toasts = vi.fn(() => () => {});

function Editor({ first }: { first: ConferenceRecord }) {
  const [conference, setConference] = useState(first);
  // Gives the dialog the stored record again after a change, so that it doesn't go on with the one
  // from the start.
  async function readAgain() {
    const read = await organizerApi.getOrganizerConference(first.conference_id);
    setConference(read.conference);
  }
  return (
    <ConferenceEditorDialog open conference={conference} onChanged={readAgain} onClose={close} />
  );
}

test("can't save a conference until its new cover is uploaded, and then reports no conflict", async () => {
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  const [first] = (await organizerApi.listMyConferences()).items;
  const element = (
    <ToastContext value={toasts}>
      <Editor first={first!} />
    </ToastContext>
  );
  renderElement(<RouterProvider router={createMemoryRouter([{ path: '*', element }])} />);
  const save = page.getByRole('button', { name: 'Save' });
  // The name is typed with a trailing space, and the saved name is expected without it.
  await page.getByLabelText('Name').fill('Harbour Days ');
  // The hold must be in place before the file is chosen. Otherwise the upload could finish before
  // the button is checked.
  await service.hold('POST *uploads:initiate');
  const drawn = await encodeCanvas(createCanvas(8, 8), 'image/png');
  const picture = new File([drawn!], 'quay.png', { type: 'image/png' });
  await userEvent.upload(document.querySelector('input[aria-label="Cover"]')!, picture);
  await expect.element(save).toBeDisabled();
  await service.release();
  await save.click();
  // Saving goes on after the click, so wait until the dialog asks to be closed before reading the
  // record.
  await expect.poll(() => close.mock.calls.length).toBe(1);
  const { conference } = await organizerApi.getOrganizerConference(first!.conference_id);
  expect(conference.name).toBe('Harbour Days');
  expect(conference.cover_image_url).not.toBe(first!.cover_image_url);
  // The picture was encoded again, which removes the metadata that a phone stores in it.
  const cover = await fetch(service.address + conference.cover_image_url);
  // The chosen file was a PNG, so this type shows that the stored picture isn't the chosen file
  // itself.
  expect(cover.headers.get('Content-Type')).toBe('image/webp');
  expect(toasts).not.toHaveBeenCalled();
});
