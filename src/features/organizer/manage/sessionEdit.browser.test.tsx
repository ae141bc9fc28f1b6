/*
 * Checks the redirect from a session's own URL to the conference page, including the query, the
 * state and the history it leaves behind.
 */
import { expect, test } from 'vitest';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { renderElement } from '#base/testing/renderElement.ts';
import ConferenceSessionEditPage from './ConferenceSessionEditPage.tsx';

test('redirects the URL of a session to its editor, and keeps the other parameters', async () => {
  const state = { inApp: true };
  // The query already has a `dialog`, which must be replaced and not repeated, while `venue` must
  // survive.
  const address = { pathname: '/meetings/days/manage/sessions/4', search: '?venue=2&dialog=venue' };
  // The catch-all route renders nothing, so the redirect has somewhere to land without loading the
  // real page.
  const router = createMemoryRouter(
    [
      { path: '/meetings/:slug/manage/sessions/:sessionId', Component: ConferenceSessionEditPage },
      { path: '*', element: null },
    ],
    { initialEntries: ['/before', { ...address, state }] },
  );
  renderElement(<RouterProvider router={router} />);
  await expect
    .poll(() => router.state.location)
    .toMatchObject({
      pathname: '/meetings/days/manage',
      search: '?venue=2&dialog=session&target=4',
      state,
    });
  // Going back reaches the entry before the redirect, which shows that the redirect replaced its
  // own entry.
  await router.navigate(-1);
  expect(router.state.location.pathname).toBe('/before');
});
