/*
 * Renders the session controls and the broadcast manager in a browser against the test service.
 * Both tests begin with a session that has an ended and an open broadcast, then change it through
 * the API or the page and check that the display follows.
 */
import { service } from '#base/testing/service.ts';
import type { ReactNode } from 'react';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { organizerBroadcastApi, programmeApi } from '#models/conferences/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { ToastContext } from '#ui/toast/useToast.ts';
import { publishTestSession } from '../testSession.ts';
import { BroadcastManagerSheet } from './BroadcastManagerSheet.tsx';
import { SessionBroadcastControls } from './SessionBroadcastControls.tsx';

/** Publishes a session that has one ended broadcast and one open broadcast. */
async function openBroadcast() {
  const { conference, conference_id: id, session_id } = await publishTestSession();
  // Each call takes a fresh key, so the second call asks for a new broadcast and doesn't repeat
  // the first request.
  const prepare = () =>
    organizerBroadcastApi.prepareConferenceBroadcast(id, session_id, crypto.randomUUID());
  const first = await prepare();
  await organizerBroadcastApi.completeConferenceBroadcast(id, session_id, first.broadcast_id);
  await prepare();
  // Read after both broadcasts exist, so that the record's broadcast count includes them.
  const sessions = await programmeApi.listOrganizerConferenceSessions(id, { limit: 100 });
  const session = sessions.items.find((each) => each.session_id === session_id)!;
  return { conference, session, first };
}

/**
 * The links need a router, and the path '*' matches whatever address it starts with. The toast
 * function does nothing, so no error message appears on the page.
 */
const show = (element: ReactNode) =>
  renderElement(
    <ToastContext value={() => () => {}}>
      <RouterProvider router={createMemoryRouter([{ path: '*', element }])} />
    </ToastContext>,
  );

beforeEach(async () => {
  resetSession();
  storeTokens(await service.signIn());
  await service.reset();
});

test('offers to resume or end an open broadcast, and after its end to start another one', async () => {
  const { conference, session } = await openBroadcast();
  const { conference_id: id, session_id } = session;
  // Has to be set before rendering, because the controls load the list as soon as they appear.
  await service.script('GET *broadcasts', { status: 500 });
  show(
    <SessionBroadcastControls
      conference={conference}
      session={session}
      busy={false}
      recoverable
      onStart={() => {}}
      onEnd={async ({ broadcast_id }) => {
        await organizerBroadcastApi.completeConferenceBroadcast(id, session_id, broadcast_id);
        return true;
      }}
    />,
  );
  const resume = page.getByRole('link', { name: 'Continue the broadcast' });
  // Toasts aren't drawn here, so this is the retry button of the controls themselves.
  await page.getByRole('button', { name: 'Retry' }).click();
  // The link is disabled until a list has arrived, so this also waits for the second load.
  await expect.element(resume).not.toHaveAttribute('aria-disabled');
  await expect.element(resume).toHaveAttribute('href', expect.stringMatching(/\?resume=1$/));
  const end = page.getByRole('button', { name: 'End broadcast' });
  await end.click();
  await expect.element(page.getByRole('dialog').last()).toHaveTextContent('Broadcast 2');
  // The dialog's confirm button has the same label as the button that opened it, and comes last.
  await end.last().click();
  // The `session` and `recoverable` props haven't changed, so only the reloaded list can turn the
  // link from resuming to starting another one.
  await expect
    .element(page.getByRole('link', { name: 'Go live again' }))
    .toHaveAttribute('href', expect.stringMatching(/\?new_broadcast=1$/));
  await expect.element(end).not.toBeInTheDocument();
});

test("removes a broadcast from the list that somebody else has deleted, and can't delete an open one", async () => {
  const { conference, session, first } = await openBroadcast();
  const { conference_id: id, session_id } = session;
  show(
    <BroadcastManagerSheet
      conference={conference}
      session={session}
      onClose={() => {}}
      onDelete={async () => false}
    />,
  );
  const broadcasts = page.getByRole('listitem');
  const remove = page.getByRole('button', { name: 'Delete broadcast' });
  // The newest comes first: the open broadcast is number 2, and the ended one is last.
  await expect.element(broadcasts.first()).toHaveTextContent('Broadcast 2');
  await expect.element(remove.first()).toHaveAttribute('aria-disabled', 'true');
  // Happens behind the back of the list, which still shows two entries when the button is clicked.
  await organizerBroadcastApi.detachSessionMoment(id, session_id, first.broadcast_id);
  await remove.last().click();
  await page.getByRole('dialog').last().getByRole('button', { name: 'Delete broadcast' }).click();
  // The entry has to go although `onDelete` answered false.
  await expect.poll(() => broadcasts.elements().length).toBe(1);
});
