/*
 * Feeds three rounds of links to the desktop shell's double and checks what each does to the user
 * and the route. A round ends with a poll of the auth store or the router, because the links are
 * handled asynchronously. The rounds build on each other: the first two run while sam is signed
 * in, and the last needs the sign-out before it.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter, Outlet } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeEach, expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { RequireSignIn } from './guards.tsx';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useDesktopWechatLinks } from '#features/account/signin/handoff/useDesktopWechatLinks.ts';
import {
  buildDesktopWechatLink,
  createDesktopWechatState,
} from '#features/account/externalSignIn/wechatStates.ts';

const host = installDesktopShell();
const sam = { email: 'sam@example.com', password: 'sample-pass-1' };

function Root() {
  useDesktopWechatLinks();
  return <Outlet />;
}

function open(path: string) {
  const router = createMemoryRouter(
    [
      {
        element: <Root />,
        children: [
          { path: '/login', element: 'Sign in' },
          { path: '*', element: <RequireSignIn>Settings</RequireSignIn> },
        ],
      },
    ],
    { initialEntries: [path] },
  );
  renderElement(<RouterProvider router={router} />);
  return router;
}

beforeEach(() => service.reset());

test("the desktop application ignores WeChat links that it hasn't requested", async () => {
  await useAuthStore.getState().signIn(sam);
  const router = open('/settings');
  const comeBack = (...urls: string[]) => {
    // The event carries no URLs, so the answer that holds them must be in place before it is
    // emitted.
    host.answer('App.takeUrls', { urls });
    host.emit('App', 'url');
  };
  const state = createDesktopWechatState('bind');
  // This state is written by hand instead of coming from `createDesktopWechatState`, which is what
  // makes the link foreign.
  const foreign = buildDesktopWechatLink('foreign', `desktopbind${'0'.repeat(32)}`);
  comeBack('vorlane://record', foreign, buildDesktopWechatLink('own', state));
  await expect.poll(() => useAuthStore.getState().user?.wechat_bound).toBe(true);
  // Exactly one request, with the code "own", shows that the code "foreign" was never sent for
  // binding.
  const bindings = (await service.requests()).filter(({ path }) => path === '/auth/oauth/bind');
  expect(bindings.map(({ body }) => body)).toEqual([
    { provider: 'wechat', credential: { authorization_code: { code: 'own' } } },
  ]);

  // The user has signed in by another way since this WeChat sign-in began, so the link must not change the user.
  comeBack(buildDesktopWechatLink('forgotten', createDesktopWechatState()), 'vorlane://timeline');
  // An ignored link leaves nothing to wait for. The ordinary link behind it in the same batch
  // does.
  await expect.poll(() => router.state.location.pathname).toBe('/timeline');

  await useAuthStore.getState().signOut();
  comeBack(buildDesktopWechatLink('newcomer', createDesktopWechatState()));
  // With nobody signed in, the same kind of link does act: it leads to the sign-in page, with a
  // ticket in the location's state.
  await expect
    .poll(() => router.state.location.state)
    .toMatchObject({ wechatBindTicket: expect.any(String) });
  expect(router.state.location.pathname).toBe('/login');
});
