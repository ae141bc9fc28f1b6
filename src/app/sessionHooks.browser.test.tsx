import { service } from '#base/testing/service.ts';
import { createMemoryRouter, Outlet } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeEach, expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import { RequireSignIn } from './guards.tsx';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useConfirmedLogout } from '#features/account/session/useConfirmedLogout.ts';
import { recordingLock } from '#transport/session/runningRecording.ts';
import { useDesktopWechatLinks } from '#features/account/signin/handoff/useDesktopWechatLinks.ts';
import {
  buildDesktopWechatLink,
  createDesktopWechatState,
} from '#features/account/externalSignIn/wechatStates.ts';

const host = installDesktopShell();
const sam = { email: 'sam@example.com', password: 'sample-pass-1' };

function AccountPage() {
  const [logout, dialog] = useConfirmedLogout();
  return (
    <>
      <button onClick={() => void logout()}>Leave</button>
      {dialog}
    </>
  );
}

function Root() {
  useDesktopWechatLinks();
  return <Outlet />;
}

function open(path: string) {
  const guarded = (
    <RequireSignIn>
      <AccountPage />
    </RequireSignIn>
  );
  const router = createMemoryRouter(
    [
      {
        element: <Root />,
        children: [
          { path: '/login', element: 'Sign in' },
          { path: '*', element: guarded },
        ],
      },
    ],
    { initialEntries: [path] },
  );
  renderElement(<RouterProvider router={router} />);
  return router;
}

beforeEach(() => service.reset());

test.each([
  ['own recording', 1, 'A recording is running'],
  ["another user's recording", 2, 'You’ll need to sign in again'],
])(
  'asks before signing out, and mentions a running recording only if it belongs to the user: %s',
  async (_, userId, text) => {
    await useAuthStore.getState().signIn(sam);
    open('/settings');
    localStorage.setItem(`vorlane:recording:${userId}:r1`, '{}');
    let stopRecording = () => {};
    const recording = () => new Promise<void>((resolve) => (stopRecording = resolve));
    void navigator.locks.request(`${recordingLock}r1`, recording);
    await page.getByRole('button', { name: 'Leave' }).click();
    await expect.element(page.getByText(text)).toBeVisible();
    await page.getByRole('button', { name: 'Cancel' }).click();
    stopRecording();
    localStorage.removeItem(`vorlane:recording:${userId}:r1`);
  },
);

test('asks again before signing out if another tab has stored unsaved text since the first question', async () => {
  await useAuthStore.getState().signIn(sam);
  open('/settings');
  await page.getByRole('button', { name: 'Leave' }).click();
  await expect.element(page.getByText('You’ll need to sign in again')).toBeVisible();
  localStorage.setItem('vorlane.unsavedWords.1.other.quick', '{}');
  await page.getByRole('button', { name: 'Sign out' }).click();
  await expect.element(page.getByText('Some of what you wrote')).toBeVisible();
  await page.getByRole('button', { name: 'Sign out' }).click();
  await expect.poll(() => useAuthStore.getState().authed).toBe(false);
});

test("the desktop application ignores WeChat links that it hasn't requested", async () => {
  await useAuthStore.getState().signIn(sam);
  const router = open('/settings');
  const comeBack = (...urls: string[]) => {
    host.answer('App.takeUrls', { urls });
    host.emit('App', 'url');
  };
  const state = createDesktopWechatState('bind');
  const foreign = buildDesktopWechatLink('foreign', `desktopbind${'0'.repeat(32)}`);
  comeBack('vorlane://record', foreign, buildDesktopWechatLink('own', state));
  await expect.poll(() => useAuthStore.getState().user?.wechat_bound).toBe(true);
  const bindings = (await service.requests()).filter(({ path }) => path === '/auth/oauth/bind');
  expect(bindings.map(({ body }) => body)).toEqual([
    { provider: 'wechat', credential: { authorization_code: { code: 'own' } } },
  ]);

  // The user has signed in by another way since this WeChat sign-in began, so the link must not change the user.
  comeBack(buildDesktopWechatLink('forgotten', createDesktopWechatState()), 'vorlane://timeline');
  await expect.poll(() => router.state.location.pathname).toBe('/timeline');

  await useAuthStore.getState().signOut();
  comeBack(buildDesktopWechatLink('newcomer', createDesktopWechatState()));
  await expect
    .poll(() => router.state.location.state)
    .toMatchObject({ wechatBindTicket: expect.any(String) });
  expect(router.state.location.pathname).toBe('/login');
});
