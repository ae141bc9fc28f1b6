/*
 * Renders the broadcast console page in a real browser and checks what it tells the organizer
 * about a state that arose outside the page. One test changes the session through the API while
 * the console is open, the other fills the recorder before the console opens.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { Take } from '#features/recording/take/take.ts';
import { programmeApi } from '#models/conferences/api.ts';
import { pathPattern } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { publishTestSession } from '../../testSession.ts';
import ConferenceBroadcastPage from '../ConferenceBroadcastPage.tsx';

beforeEach(async () => {
  resetSession();
  storeTokens(await service.signIn());
  await service.reset();
});

function openConsole(slug: string, sessionId: number) {
  // The route keeps its placeholders, so the page gets the slug and the session id from the URL.
  const path = pathPattern(appRoutes.conferenceRecord(':slug', ':sessionId'));
  const element = (
    <ToastProvider>
      <ConferenceBroadcastPage />
    </ToastProvider>
  );
  const initialEntries = [appRoutes.conferenceRecord(slug, sessionId)];
  renderElement(
    <RouterProvider router={createMemoryRouter([{ path, element }], { initialEntries })} />,
  );
}

test("explains why the broadcast can't start while a colleague has unpublished the session", async () => {
  const { conference, conference_id, session_id } = await publishTestSession();
  openConsole(conference.slug, session_id);
  const start = page.getByRole('button', { name: 'Start broadcast' });
  await expect.element(start).toBeVisible();

  // Each change passes an etag, and the second one uses the etag that the first returned.
  const publish = (isPublic: boolean, etag: string) =>
    programmeApi.publishConferenceSession(conference_id, session_id, isPublic, etag);
  const { etag } = await publish(false, '2');
  // An idle console polls every 10 seconds. The focus event makes it load the entry again without
  // that wait.
  window.dispatchEvent(new Event('focus'));
  await expect.element(page.getByText('Publish the event and the session')).toBeVisible();
  await publish(true, etag);
  window.dispatchEvent(new Event('focus'));
  await expect.element(start).toBeVisible();
});

test('warns about a sound check that was paused before its console was opened again', async () => {
  const now = Date.now();
  // The broadcast below starts now and the session 15 minutes later, which makes the broadcast a
  // sound check.
  const session_starts_at = new Date(now + 15 * 60_000).toISOString();
  const { conference, conference_id, session_id } = await publishTestSession(session_starts_at);
  // The recorder is paused before the page exists, so the console has to pick up a take that it
  // didn't start.
  const take = new Take({ askedAt: now, source: 'microphone', mimeType: 'audio/webm' });
  take.enter('recording');
  take.enter('paused');
  take.control.pausedAt = now;
  // The broadcast_id marks the target as already opened, as in isOpened.
  const conferenceTarget = {
    conference_id,
    conference_slug: conference.slug,
    conference_name: conference.name,
    session_id,
    session_title: 'Knots',
    session_starts_at,
    broadcast_id: 1,
    broadcast_started_at: new Date(now).toISOString(),
  };
  writeRecorder({ conferenceTarget });
  openConsole(conference.slug, session_id);
  // Matches only the beginning, so that the test doesn't depend on the text after "since".
  const warning = { hasText: /^This broadcast has been open since/ };
  await expect.element(page.getByRole('status').filter(warning)).toBeVisible();
});
