/*
 * Tests the managing page in a browser against the test service. Each test prepares its session
 * through the API, opens the page on a router in memory and operates it like a user. The outcome
 * is then read back through the API, which proves that it was saved and not merely displayed. The
 * tests share one sample conference, so each finds its session by its own title or id.
 */
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { organizerApi, programmeApi } from '#models/conferences/api.ts';
import { momentsApi } from '#models/moments/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import ManageConferencePage from './ManageConferencePage.tsx';

/** Creates a session in the sample conference "Harbour day". */
async function createSession(title: string, details: { room?: string } = {}) {
  // The tokens must be stored before the calls below, which act as the signed-in user.
  storeTokens(await service.signIn());
  const { items } = await organizerApi.listMyConferences();
  const { conference_id } = items.find(({ slug }) => slug === 'harbour-day')!;
  const { venues } = await organizerApi.getOrganizerConference(conference_id);
  // The session starts in the first venue. `details` comes last, so a test can add fields or
  // override these.
  const { session_id } = await programmeApi.createConferenceSession(
    conference_id,
    { title, starts_at: new Date().toISOString(), venue_id: venues[0]!.venue_id, ...details },
    crypto.randomUUID(),
  );
  // Asks the service anew on each call, so a test can poll it until the page's change has arrived.
  const load = async () => {
    const sessions = await programmeApi.listOrganizerConferenceSessions(conference_id);
    return sessions.items.find((session) => session.session_id === session_id);
  };
  return { session_id, venues, load };
}

/**
 * The route's pattern must contain `:slug`, because the page reads the conference from it. `query`
 * can open a dialog at once.
 */
function open(query = ''): void {
  const routes = [{ path: '/meetings/:slug/manage', Component: ManageConferencePage }];
  const router = createMemoryRouter(routes, {
    initialEntries: [`/meetings/harbour-day/manage${query}`],
  });
  renderElement(
    <ToastProvider>
      <RouterProvider router={router} />
    </ToastProvider>,
  );
}

test('removes the room of a session that moves to another venue', async () => {
  const { venues, load } = await createSession('Masts', { room: 'Loft' });
  open();
  // The session was created in the first venue, so choosing the second is a real move. Saving
  // takes a moment, hence the poll.
  await page.getByRole('combobox', { name: /Masts/ }).selectOptions(venues[1]!.name);
  await expect.poll(load).toMatchObject({ venue_id: venues[1]!.venue_id, room: undefined });
});

test('shows a recording to the audience only after the organizer has confirmed it', async () => {
  const { session_id, load } = await createSession('Knots');
  await momentsApi.createMoment({ title: 'Private talk' });
  open(`?dialog=attach&target=${session_id}`);
  // Runs twice without reopening the picker, so the test also requires that cancelling the
  // question leaves the picker open.
  const choose = () => page.getByRole('button', { name: /Private talk/ }).click();
  await choose();
  await page.getByRole('button', { name: 'Cancel' }).click();
  // The count must still be 0 after cancelling. The same choice with a confirmation then raises it
  // to 1.
  expect(await load()).toMatchObject({ broadcast_count: 0 });
  await choose();
  const question = page.getByRole('dialog', { name: 'Show this recording to the audience?' });
  await question.getByRole('button', { name: 'Add a recording' }).click();
  await expect.poll(load).toMatchObject({ broadcast_count: 1 });
});
