/*
 * Tests deleting a recording from the sidebar list, from the question to the toast, the URL and
 * the focus. The component runs in a memory router against the service double, and toasts are
 * collected in an array instead of being shown. The tests read the moment store for ids and count
 * DELETE requests to prove that nothing was sent.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeEach, expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { navigateThrough } from '#routing/navigation.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { formatDateTime } from '#i18n/dates.ts';
import '#ui/styles/styles.css';
import { ToastContext } from '#ui/toast/useToast.ts';
import { RecentRecordings } from './RecentRecordings.tsx';
import '../rows.css';

let router: ReturnType<typeof createMemoryRouter>;
let toasts: unknown[];

beforeEach(async () => {
  await service.reset();
  storeTokens(await service.signIn());
  toasts = [];
  // The route matches any path, so the list stays mounted when a test navigates. A dialog that
  // closes was therefore closed by the component, not by unmounting.
  const routes = [{ path: '*', element: <RecentRecordings /> }];
  router = navigateThrough(createMemoryRouter(routes, { initialEntries: ['/'] }));
  renderElement(
    <ToastContext value={(message) => (toasts.push(message), () => undefined)}>
      <RouterProvider router={router} />
    </ToastContext>,
  );
});

const question = page.getByRole('dialog');
const agree = () => question.getByRole('button', { name: 'Delete' }).click();

/**
 * Opens the question for a row and returns the moment's id. The title has to pick out a single row
 * with a single button.
 */
async function askToDelete(title: string) {
  await page.getByRole('listitem').filter({ hasText: title }).getByRole('button').click();
  await expect.element(question).toBeVisible();
  return useMomentStore.getState().moments.find((moment) => moment.title === title)!.id;
}

const deletions = async () =>
  (await service.requests()).filter(({ method }) => method === 'DELETE').length;

test('says when the recording was made, as others may have the same title', async () => {
  const title = 'Moving the workshop to Mill Lane';
  const id = await askToDelete(title);
  const { occurred_at } = useMomentStore.getState().moments.find((moment) => moment.id === id)!;
  await expect.element(question).toHaveTextContent(formatDateTime(occurred_at));
});

test('closes the confirmation when the page changes', async () => {
  await askToDelete('Car park');
  await router.navigate('/profile');
  await expect.element(question).not.toBeInTheDocument();
  // A closed question must not count as consent.
  expect(await deletions()).toBe(0);
});

test("doesn't delete a moment if its recording has begun since the question", async () => {
  const id = await askToDelete('Car park');
  // Set after the question has opened, so the check has to happen on agreement, not just when the
  // row is drawn.
  writeRecorder({ phase: 'recording', activeMomentId: id });
  await agree();
  await expect.poll(() => toasts).toHaveLength(1);
  expect(await deletions()).toBe(0);
  // The setup doesn't reset the recorder, so later tests would otherwise find a recording in
  // progress.
  writeRecorder({ phase: 'idle' });
});

test('removes only the deleted moment from the URL, and focuses the moment beside it', async () => {
  const id = await askToDelete('Car park');
  await router.navigate(`/timeline?day=3&id=${id}#top`, { state: { kept: true } });
  // Asked again because the change of page has closed the first question.
  await askToDelete('Car park');
  await agree();
  await expect.poll(() => toasts).toHaveLength(1);
  // Only the id parameter is gone; the other parameter, the hash and the history state have to
  // survive.
  expect(router.state.location).toMatchObject({
    pathname: '/timeline',
    search: '?day=3',
    hash: '#top',
    state: { kept: true },
  });
  const beside = page.getByRole('link', { name: 'Evening class: how tides work' });
  await expect.element(beside).toHaveFocus();
});

test('shows no message if the session ends during the deletion', async () => {
  const title = 'Ideas for the spring newsletter';
  const id = await askToDelete(title);
  await router.navigate(`/moments/${id}`);
  await askToDelete(title);
  // Ends the session at the moment the deleted item leaves the store, before the rest of the
  // deletion has run. The listener unsubscribes first, so that a store change caused by the reset
  // can't call it again. The timeout lets pending promise callbacks finish before the expectations
  // are checked.
  const deleted = new Promise((resolve) => {
    const leave = useMomentStore.subscribe(({ moments }) => {
      if (moments.some((moment) => moment.id === id)) return;
      leave();
      resetSession();
      setTimeout(resolve);
    });
  });
  await agree();
  await deleted;
  expect(toasts).toEqual([]);
  // The path still names the deleted moment, as the end of the session also stops the cleanup of
  // the URL.
  expect(router.state.location.pathname).toBe(`/moments/${id}`);
});
