/*
 * Checks that an organizer who opens the address of a rehearsal without tokens at hand still gets
 * to see its transcript. The broadcast is prepared, filled and completed through the API first,
 * since those calls need the sign-in that is then dropped.
 */
import { service } from '#base/testing/service.ts';
import { MemoryRouter, Route, Routes } from 'react-router';
import { beforeAll, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { randomUuid } from '#base/random.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import ConferenceSessionPage from '#features/conference/session/ConferenceSessionPage.tsx';
import { organizerBroadcastApi } from '#models/conferences/api.ts';
import { pathPattern } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { forgetTokens, storeTokens } from '#transport/session/tokens.ts';
import { publishTestSession } from '../testSession.ts';

beforeAll(async () => {
  storeTokens(await service.signIn());
});

test('shows a rehearsal to its organizer in a new window, which has to restore the sign-in first', async () => {
  // The start lies far ahead, so a broadcast made now comes before the session itself.
  const { conference, conference_id, session_id } = await publishTestSession('2040-01-01T09:00Z');
  const session = [conference_id, session_id] as const;
  const { prepareConferenceBroadcast, attachSessionMoment, completeConferenceBroadcast } =
    organizerBroadcastApi;
  const { broadcast_id } = await prepareConferenceBroadcast(...session, randomUuid());
  await attachSessionMoment(...session, 4, broadcast_id);
  await completeConferenceBroadcast(...session, broadcast_id);
  // Puts the page in the position of a new window: it has to get the sign-in back before it can
  // show the rehearsal.
  forgetTokens();

  const address = appRoutes.conferenceSessionBroadcast(conference.slug, session_id, broadcast_id);
  // The route is that of the plain session, and the address with the broadcast has to match it
  // too.
  const path = pathPattern(appRoutes.conferenceSession(':slug', ':sessionId'));
  renderElement(
    <MemoryRouter initialEntries={[address]}>
      <Routes>
        <Route path={path} element={<ConferenceSessionPage />} />
      </Routes>
    </MemoryRouter>,
  );
  await expect.element(page.getByText('Return photographs').first()).toBeVisible();
});
