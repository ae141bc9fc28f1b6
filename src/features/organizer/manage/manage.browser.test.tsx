import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { organizerApi, programmeApi } from '#models/conferences/api.ts';
import { firstTexts } from '#i18n/languages.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import ManageConferencePage from './ManageConferencePage.tsx';

test('removes the room of a session that moves to another venue', async () => {
  await firstTexts;
  storeTokens(await service.signIn());
  const { items } = await organizerApi.listMyConferences();
  const { conference_id } = items.find(({ slug }) => slug === 'harbour-day')!;
  const { venues } = await organizerApi.getOrganizerConference(conference_id);
  const { session_id } = await programmeApi.createConferenceSession(
    conference_id,
    {
      title: 'Masts',
      starts_at: new Date().toISOString(),
      venue_id: venues[0]!.venue_id,
      room: 'Loft',
    },
    crypto.randomUUID(),
  );
  const routes = [{ path: '/meetings/:slug/manage', Component: ManageConferencePage }];
  const router = createMemoryRouter(routes, { initialEntries: ['/meetings/harbour-day/manage'] });
  renderElement(
    <ToastProvider>
      <RouterProvider router={router} />
    </ToastProvider>,
  );
  await page.getByRole('combobox', { name: /Masts/ }).selectOptions(venues[1]!.name);
  const moved = async () => {
    const sessions = await programmeApi.listOrganizerConferenceSessions(conference_id);
    return sessions.items.find((session) => session.session_id === session_id);
  };
  await expect.poll(moved).toMatchObject({ venue_id: venues[1]!.venue_id, room: undefined });
});
