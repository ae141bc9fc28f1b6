/*
 * Runs the share dialog in a real browser, from the menu down to the downloaded PNG. `open`
 * renders the menu in a router whose address already asks for the dialog, and each test adds only
 * the props it needs. The tests then go through the fallback for a missing cover, the return to
 * the default background, and the choice of a new picture.
 */
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { createCanvas, encodeCanvas } from '#ui/image/pictures.ts';
import '#ui/styles/styles.css';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { ConferenceShareMenu } from './ConferenceShareMenu.tsx';
import type { SharedConferenceProps } from './ConferenceShareSheet.tsx';

/**
 * The cover address leads to no picture, which forces the fallback to the default background. The
 * status `draft` makes the hint about an unpublished event appear, and the colon in the name shows
 * that file names are cleaned up.
 */
const conference: ConferenceRecord = {
  conference_id: 1,
  slug: 'looms',
  name: 'Looms: a history',
  description: '',
  cover_image_url: '/there/is/no/such.png',
  location: 'Lyon',
  time_zone: 'Europe/Paris',
  starts_on: '2026-09-18T06:00:00Z',
  status: 'draft',
  session_count: 2,
  etag: '1',
};

// Removes the spy on `HTMLAnchorElement.prototype`, which would otherwise swallow the clicks on
// links in later tests.
afterEach(() => vi.restoreAllMocks());

const open = (props: Partial<SharedConferenceProps> = {}) =>
  renderElement(
    <MemoryRouter initialEntries={['/meetings?share=looms']}>
      <ToastProvider>
        <ConferenceShareMenu conference={conference} {...props} />
      </ToastProvider>
    </MemoryRouter>,
  );

const button = (name: string) => page.getByRole('button', { name });

test('opens the poster from a link, with the default background if the cover is missing', async () => {
  open();
  // The spy has to be in place before the download button is clicked. It replaces the real click,
  // so the browser saves nothing, and it hands over the link element with its file name and
  // address.
  const saved = new Promise<HTMLAnchorElement>((resolve) => {
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function click(
      this: HTMLAnchorElement,
    ) {
      resolve(this);
    });
  });
  await expect.element(page.getByText('This event isn’t published yet')).toBeVisible();
  await expect.element(button('Download poster')).toBeEnabled();
  await button('Download poster').click();
  const { download, href } = await saved;
  expect(download).toBe('Looms a history-poster.png');
  const poster = await createImageBitmap(await (await fetch(href)).blob());
  // The layout measures 1600 × 900 units and is drawn at twice that size, which gives 3200 × 1800
  // pixels.
  expect([poster.width, poster.height]).toEqual([3200, 1800]);
  await expect
    .element(page.getByLabelText('Link to the event'))
    .toHaveValue(`${location.origin}/meetings/looms`);
  await button('Close').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('lets an organizer return to the default background, and keeps the old one if saving fails', async () => {
  const description = '---\nvorlane:\n  version: 1\n  share_poster_url: /mine.png\n---\n';
  // The first attempt to save reports failure. The button for replacing the background must then
  // still be there, and only the second attempt, which succeeds, brings back the button for
  // uploading.
  const onSavePoster = vi.fn<(address: string) => Promise<boolean>>().mockResolvedValue(false);
  open({ conference: { ...conference, description }, onSavePoster });
  await button('Use the default background').click();
  await expect.element(button('Replace background')).toBeEnabled();
  onSavePoster.mockResolvedValue(true);
  await button('Use the default background').click();
  await expect.element(button('Upload background')).toBeVisible();
  expect(onSavePoster.mock.calls).toEqual([[''], ['']]);
});

test('accepts only pictures in a format that posters support', async () => {
  open({ onSavePoster: async () => true });
  const chooser = page.getByLabelText('Upload background');
  const canvas = createCanvas(1600, 1000);
  const picture = (await encodeCanvas(canvas, 'image/png'))!;
  // Labels the same PNG bytes with the given type, so the refusal of `image/gif` depends on the
  // declared type and not on the content. Elements that carry the label but aren't file inputs are
  // skipped.
  const choose = (type: string) =>
    chooser.elements().map((element) => {
      if (!(element instanceof HTMLInputElement)) return;
      // A `FileList` has no constructor, so a `DataTransfer` supplies one.
      const files = new DataTransfer();
      files.items.add(new File([picture], 'sky', { type }));
      element.files = files.files;
      // The event has to bubble, since React listens at the root of its tree.
      element.dispatchEvent(new Event('change', { bubbles: true }));
    });
  await expect.element(button('Upload background')).toBeEnabled();
  choose('image/gif');
  await expect.element(page.getByText('Choose a JPG, PNG, WebP or AVIF picture')).toBeVisible();
  choose('image/png');
  await expect.element(button('Save background')).toBeEnabled();
});
