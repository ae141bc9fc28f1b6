/*
 * Checks in a real browser that an organizer with two sessions at once can pick one, and that the
 * choice changes the address. The small `Home` component joins the real hook and selector, and
 * prints the number of targets and the path for the test to read.
 */
import { MemoryRouter, useLocation } from 'react-router';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import { appRoutes } from '#routing/paths.ts';
import { ConferenceDestinationSelector } from './ConferenceDestinationSelector.tsx';
import { loadConferenceTargets } from './conferenceTargets.ts';
import { useConferenceTargets } from './useConferenceTargets.ts';
import type { RecordHomeModel } from './useRecordHome.ts';

// Without a factory, vitest replaces the module's functions with mocks, so the test has to supply
// the targets itself.
vi.mock('./conferenceTargets.ts');

function Home() {
  const home = useConferenceTargets(1) as RecordHomeModel;
  const { pathname } = useLocation();
  return (
    <>
      <ConferenceDestinationSelector home={home} />
      <output>{`${home.conferenceTargets.length} ${pathname}`}</output>
    </>
  );
}

test('lets the organizer choose between sessions that run at the same time', async () => {
  // The ids are index + 2, so 'Ropes' gets 2 and 'Sails' gets 3.
  const targets = ['Ropes', 'Sails'].map((session_title, index) => ({
    ...testTarget,
    session_title,
    session_id: index + 2,
  }));
  vi.mocked(loadConferenceTargets).mockResolvedValue({ targets });
  renderElement(
    <MemoryRouter>
      <Home />
    </MemoryRouter>,
  );
  // Wait for both targets before using the selector.
  await expect.element(page.getByRole('status')).toHaveTextContent('2 /');
  await page.getByRole('tab', { name: 'An event session' }).click();
  const list = page.getByRole('combobox', { name: 'Choose a session' });
  // No session is chosen in advance.
  await expect.element(list).toHaveValue('');
  await list.selectOptions('Days · Sails');
  const address = appRoutes.conferenceRecord(testTarget.conference_slug, 3);
  await expect.element(page.getByRole('status')).toHaveTextContent(address);
});
