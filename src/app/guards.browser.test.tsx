/*
 * Renders the route guards in memory routers and drives them through the shared stores and a
 * scripted service, to check what the user sees. The three situations are a session that ends, an
 * account that loads again, and a service that fails. The stores live outside the components, so
 * the first two tests set the fields they depend on before they render. Most results are polled,
 * because the stores and the router change the page some time after the call.
 */
import { flushSync } from 'react-dom';
import { createMemoryRouter, useLocation } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import {
  beginLocalCommit,
  endLocalCommit,
  linkLocalCommitToRecovery,
} from '#features/recorderState/localCommits.ts';
import { navigateThrough } from '#routing/navigation.ts';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { RequireEnterpriseKnowledge, RequireOnboarding, RequireSignIn } from './guards.tsx';
import { signOutToLogin } from './refusedSession.ts';
import { reloadPage } from './reloadPage.ts';

registerAppCallbacks({ reloadAfterSession: reloadPage });

/**
 * Prints the notice from the router's state, so one text proves both the redirect and that
 * `RequireSignIn` has passed on the reason.
 */
const SignIn = () => `Sign in: ${useLocation().state?.loginNotice}`;

test('shows no sign-in page while the current page is about to reload', async () => {
  // The commit must be open before the sign-out, so that the test can see the guard both before
  // and after it is linked to a recovery.
  const commit = beginLocalCommit();
  // A memory router doesn't change the address of the browser, so the test sets it itself.
  history.replaceState(null, '', '/timeline');
  storeTokens({ access_token: 'a', refresh_token: 'r', expires_in: 60 });
  useAuthStore.setState({ authed: true });
  const page = <RequireSignIn>My recordings</RequireSignIn>;
  const routes = [
    { path: '/login', element: <SignIn /> },
    { path: '/timeline', element: page },
  ];
  const router = navigateThrough(createMemoryRouter(routes, { initialEntries: ['/timeline'] }));
  const drawn = renderElement(<RouterProvider router={router} />);
  await expect.poll(() => drawn.textContent).toBe('My recordings');
  signOutToLogin('The session has ended');
  // The empty text is the plain spinner: the page is gone, the sign-in page isn't drawn, and the
  // offline message would have added text.
  await expect.poll(() => drawn.textContent).toBe('');

  // Only this page still holds the recording, so it won't reload.
  linkLocalCommitToRecovery('refused-by-the-disk', commit);
  await expect.poll(() => drawn.textContent).toBe('Sign in: The session has ended');
  endLocalCommit(commit);
});

test('keeps a page in which the user may be writing while the account is loaded again', async () => {
  // Without a user and while loading, `user !== null || !loading` is false, so the guard holds the
  // page back.
  useAuthStore.setState({ user: null, loading: true });
  const page = <RequireOnboarding>My draft</RequireOnboarding>;
  const router = createMemoryRouter([{ path: '/', element: page }]);
  const drawn = renderElement(<RouterProvider router={router} />);
  expect(drawn.textContent).not.toContain('My draft');
  useAuthStore.setState({ loading: false });
  await expect.poll(() => drawn.textContent).toBe('My draft');
  // `flushSync` draws the change before the next line. Without it, the check could pass on the old
  // text.
  flushSync(() => useAuthStore.setState({ loading: true }));
  expect(drawn.textContent).toBe('My draft');
});

test('an error of the service does not redirect the user away from a page', async () => {
  await service.script('GET /auth/config', { status: 500 });
  const page = <RequireEnterpriseKnowledge>What we know</RequireEnterpriseKnowledge>;
  const routes = [
    { path: '/', element: 'Home' },
    { path: '/enterprise/knowledge', element: page },
  ];
  const router = createMemoryRouter(routes, { initialEntries: ['/enterprise/knowledge'] });
  const drawn = renderElement(<RouterProvider router={router} />);
  // The button belongs to the error view. If the guard took the error for a different edition, it
  // would show "Home" instead.
  await expect.poll(() => drawn.querySelector('button')).not.toBeNull();
  drawn.querySelector('button')!.click();
  await expect.poll(() => drawn.textContent).toBe('What we know');
});
