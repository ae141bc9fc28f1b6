/*
 * Checks that useConferenceDirectory merges overlapping pages. Two stubbed pages both contain
 * conference 2, the address asks for two pages, and the rendered names must show it once, in its
 * first position.
 */
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { useConferenceDirectory } from './useConferenceDirectory.ts';

const conference = (conference_id: number, name: string) =>
  ({ conference_id, name }) as ConferenceRecord;

function Names() {
  return useConferenceDirectory()
    .found.map(({ name }) => name)
    .join();
}

test('lists a conference once if it moves to the next page during loading', async () => {
  const pages = [
    { items: [conference(1, 'Tides'), conference(2, 'Looms')], next_page_token: 'after 2' },
    { items: [conference(2, 'Looms'), conference(3, 'Streets')], next_page_token: '' },
  ];
  // Each call takes the next page off the array, so a third request would resolve to undefined.
  Object.assign(conferenceApi, { listConferences: async () => pages.shift() });
  const place = renderElement(
    <MemoryRouter initialEntries={['/meetings?pages=2']}>
      <Names />
    </MemoryRouter>,
  );
  await expect.poll(() => place.textContent).toBe('Tides,Looms,Streets');
});
