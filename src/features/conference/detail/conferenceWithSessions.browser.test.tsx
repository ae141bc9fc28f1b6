/*
 * Checks in a browser that a refresh covers the further parts of a programme as well as the first.
 * A small component prints the loaded session ids, and its button loads the next part.
 */
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { useConferenceDetail } from './useConferenceDetail.ts';

/**
 * Holds just the fields that this test needs; the cast hides the missing ones.
 */
const session = (session_id: number, live = false) =>
  ({
    session_id,
    live,
    speakers: [{ name: 'Ada' }],
    starts_at: '2026-05-04T12:00:00Z',
  }) as ConferenceSessionRecord;

function Programme() {
  const { value, loadMore } = useConferenceDetail('looms').programme;
  const said = value?.items.map(({ session_id, live }) =>
    live ? `${session_id} live` : session_id,
  );
  return <button onClick={loadMore}>{said?.join()}</button>;
}

test('refreshes every part of the programme that the user has loaded', async () => {
  let further = [session(3), session(4)];
  // The replacements must be in place before the component renders and loads.
  Object.assign(conferenceApi, {
    getConference: async () => ({
      conference: {},
      sessions: [session(1), session(2)],
      venues: [],
      sessions_next_page_token: 'after 2',
    }),
    // Reads `further` at each call, so assigning a new list below changes what the refresh
    // receives.
    listConferenceSessions: async () => ({ items: further, next_page_token: '' }),
    listConferenceSessionBroadcasts: async () => ({ items: [] }),
  });
  renderElement(
    <MemoryRouter>
      <Programme />
    </MemoryRouter>,
  );
  const programme = page.getByRole('button');
  await expect.element(programme).toHaveTextContent('1,2');
  await programme.click();
  await expect.element(programme).toHaveTextContent('1,2,3,4');
  // During the refresh, session 4 begins, session 3 is deleted, and session 2 moves to the second part.
  further = [session(2), session(4, true)];
  window.dispatchEvent(new Event('focus'));
  // The anchors demand the whole text, since a plain string would also match a part of it. Session
  // 2 now comes in both parts but may appear only once.
  await expect.element(programme).toHaveTextContent(/^1,2,4 live$/);
});
