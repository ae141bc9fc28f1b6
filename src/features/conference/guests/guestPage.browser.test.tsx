/*
 * Runs the guest page in a real browser against a scripted service and checks what a visitor sees.
 * Each test sets the answers of the service first and then opens the page through a memory router,
 * because the page starts loading as soon as it is rendered. Covered are a known and an unknown
 * guest, a conference that is missing or disappears, and the list of sessions.
 */
import { service } from '#base/testing/service.ts';
import { MemoryRouter, Route, Routes } from 'react-router';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { pathPattern } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import '#ui/styles/styles.css';
import ConferenceGuestPage from './ConferenceGuestPage.tsx';

const description = `---
vorlane:
  version: 1
  participants:
    - name: Ada Lovelace
      role: Guest of honour
      bio: Wrote the first program.
      topics: [Looms]
      links:
        - { label: Notes, url: "https://ada.example/notes" }
---
`;

beforeEach(() => service.reset());

/**
 * MemoryRouter reads initialEntries only when it mounts. The key makes a different guest mount a
 * new router, which then starts at the new address.
 */
const open = (guest: string, slug = 'looms') =>
  renderElement(
    <MemoryRouter key={guest} initialEntries={[appRoutes.conferenceGuest(slug, guest)]}>
      <Routes>
        <Route
          path={pathPattern(appRoutes.conferenceGuest(':slug', ':guestName'))}
          element={<ConferenceGuestPage />}
        />
      </Routes>
    </MemoryRouter>,
  );

test('shows a guest of the conference, and a message for an unknown name', async () => {
  const conference = { conferenceId: '1', slug: 'looms', name: 'Loom days', description };
  // The count of 2 matches the two times that this test opens the page.
  await service.script('GET /conferences/looms', { status: 200, body: { conference } }, 2);
  open('Ada Lovelace');
  await expect.element(page.getByRole('heading', { name: 'Ada Lovelace' })).toBeVisible();
  const notes = page.getByRole('link', { name: 'Notes' });
  await expect.element(notes).toHaveAttribute('href', 'https://ada.example/notes');
  const back = page.getByRole('main').getByRole('link', { name: 'Loom days' });
  await expect.element(back).toHaveAttribute('href', '/meetings/looms');

  open('Grace Hopper');
  await expect.element(page.getByText('doesn’t mention a guest of that name')).toBeVisible();
});

test('removes the guest from the open page when the conference is unpublished', async () => {
  const conference = { conferenceId: '1', slug: 'looms', name: 'Loom days', description };
  await service.script('GET /conferences/looms', { status: 200, body: { conference } });
  // This second answer is meant for the reload that the focus event triggers further down.
  await service.script('GET /conferences/looms', { status: 404, body: { code: 'NOT_FOUND' } });
  open('Ada Lovelace');
  const guest = page.getByRole('heading', { name: 'Ada Lovelace' });
  await expect.element(guest).toBeVisible();
  // The clock jumps ahead by a minute before the focus event, so that the loaded data counts as
  // old enough to be fetched again.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000);
  // Registered as a finish hook, so the real clock also returns if an expectation below fails.
  onTestFinished(() => void vi.restoreAllMocks());
  window.dispatchEvent(new Event('focus'));
  await expect.element(page.getByText('This event doesn’t exist')).toBeVisible();
  // The locator searches the page anew, so this proves that the old content is gone and not merely
  // joined by the message.
  await expect.element(guest).not.toBeInTheDocument();
});

test("reports a conference that doesn't exist", async () => {
  await service.script('GET /conferences/looms', { status: 404, body: { code: 'NOT_FOUND' } });
  open('Ada Lovelace');
  await expect.element(page.getByText('This event doesn’t exist')).toBeVisible();
});

test('lists the sessions in which the guest speaks', async () => {
  open('Wim Aalders', 'harbour-day');
  const talk = page.getByRole('listitem').filter({ hasText: 'Wim Aalders' });
  await expect.element(talk.first()).toHaveTextContent('Knots that hold');
  // This check looks once and doesn't wait. It has to follow the expectation above, since an empty
  // page would pass it before the sessions are loaded.
  expect(page.getByText('A walk along the quay').elements()).toEqual([]);
});
