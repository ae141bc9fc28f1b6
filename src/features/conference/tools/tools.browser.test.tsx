/*
 * Runs the speaker card and the export menu in a real browser, with real pointer, focus and fetch
 * behaviour. The download tests share openMenu, which starts a video download and records the file
 * names instead of saving anything.
 */
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import type { ConferenceReplayAccessRecord } from '#models/conferences/replayAccess.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import '#ui/styles/styles.css';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { ConferenceSessionExportMenu } from './ConferenceSessionExportMenu.tsx';
import { ConferenceSpeakerList } from './ConferenceSpeakerList.tsx';

// Gives links their real click method back after openMenu has replaced it.
afterEach(() => vi.restoreAllMocks());

const button = (name: string) => page.getByRole('button', { name, exact: true });

test("shows a speaker's card while the pointer is over it, and keeps it open after a click", async () => {
  renderElement(
    <div style={{ height: 600 }}>
      <ConferenceSpeakerList speakers={[{ name: 'Ada', title: 'Analyst', affiliation: 'Navy' }]} />
    </div>,
  );
  // A locator is looked up anew at each use, so it can be created before the card exists.
  const card = page.getByRole('dialog');
  await userEvent.hover(button('Ada'));
  await expect.element(card).toHaveTextContent('Organization');
  // Moving from the button onto the card must cancel the pending close; only leaving the card then
  // closes it.
  await userEvent.hover(card);
  await userEvent.unhover(card);
  await expect.element(card).not.toBeInTheDocument();
  await button('Ada').click();
  await expect.element(card).toBeVisible();
  await userEvent.hover(card);
  await userEvent.unhover(card);
  // The card closes 180 ms after the pointer leaves, if at all. Without waiting longer than that,
  // the next check would pass even if the click hadn't pinned the card.
  await new Promise((resolve) => setTimeout(resolve, 400));
  await expect.element(card).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(card).not.toBeInTheDocument();
  // Focus returns to the button because the card was opened by a click. A card opened only by
  // hover leaves the focus alone.
  await expect.element(button('Ada')).toHaveFocus();
});

/**
 * The failed audio replay is what keeps the audio button disabled in openMenu.
 */
const detail = {
  session: { title: 'Looms' },
  broadcast: { sequence: 1, replay: { video: { status: 'ready' }, audio: { status: 'failed' } } },
  summary_document: null,
  transcript: null,
} as ConferenceSessionDetailRecord;

/** Opens the export menu and downloads a replay from these addresses. Returns a function that lists the saved files. */
async function openMenu(...addresses: string[]) {
  // Replacing click keeps the browser from saving files, while the mock records each link it was
  // called on.
  const save = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
  const parts = addresses.map((playback_url, index) => ({ playback_url, part_number: index + 1 }));
  renderElement(
    <MemoryRouter>
      <ToastProvider>
        <ConferenceSessionExportMenu
          detail={detail}
          loadVideo={async () => ({ parts }) as ConferenceReplayAccessRecord}
        />
      </ToastProvider>
    </MemoryRouter>,
  );
  await button('Export').click();
  await expect.element(button('Download audio')).toBeDisabled();
  await button('Download video').click();
  return () => save.mock.contexts.map((link) => (link as HTMLAnchorElement).download);
}

/**
 * An object URL can be fetched without a server, and its response carries the blob's type, so each
 * test chooses the media type it needs.
 */
const fileOf = (type: string) => URL.createObjectURL(new Blob(['x'], { type }));

test('saves each part of a replay as a separate file', async () => {
  // With two parts, the first click only loads the list, so the file saved below comes from the
  // second click alone.
  const saved = await openMenu(fileOf('video/mp4'), fileOf('video/quicktime'));
  await button('Download part 2').click();
  await expect.poll(saved).toEqual(['Looms-broadcast-1-part-2.mov']);
});

test("doesn't save an error page as a video", async () => {
  // This type counts as an error page, so the hook rejects the file before saving and reports the
  // failure.
  const saved = await openMenu(fileOf('text/html'));
  await expect.element(page.getByText('The export didn’t work').first()).toBeVisible();
  expect(saved()).toEqual([]);
});

test("links to a file that the page isn't allowed to read", async () => {
  // Nothing can be fetched from this address, so the hook falls back to a plain link.
  await openMenu('http://localhost:1/film.mp4');
  const link = page.getByRole('link', { name: 'Open video' });
  await expect.element(link).toHaveAttribute('href', 'http://localhost:1/film.mp4');
});
