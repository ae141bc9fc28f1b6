import { markUserBlocking } from '#base/userBlocking.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { deleteDataOfDeletedAccounts } from '#features/account/session/deletedAccounts.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { firstTexts } from '#i18n/languages.ts';
import { openAppPath } from '#routing/navigation.ts';
import { appRoutes, toAppPath } from '#routing/paths.ts';
import { deleteRecordsOfSignedOutUsers } from '#transport/session/userStorage.ts';
import { ApplicationFrame } from './ApplicationFrame.ts';
import { isMainWindow } from './platform.ts';
import { appRouter } from './router.ts';

async function startDesktopSessionBridge(): Promise<void> {
  const { installDesktopSessionBridge } = await import('#shell/desktop/sessionBridge.ts');
  // The tray needs its texts.
  await firstTexts;
  installDesktopSessionBridge({
    navigate: openAppPath,
    subscribeRoute(report) {
      const reportPath = () => report(toAppPath(appRouter.state.location.pathname));
      reportPath();
      return appRouter.subscribe(reportPath);
    },
  });
}

async function loadRecordings(): Promise<void> {
  const { useMomentStore } = await import('#features/moments/momentStore.ts');
  await useMomentStore.getState().loadMoments();
}

/** Loads the frame and the user's recordings right after a sign-in, while the account is still loading. */
function loadAfterSignIn(): void {
  useAuthStore.subscribe(({ authed }, before) => {
    // Ignore errors here: the frame loads the recordings again, and shows errors then.
    if (authed && !before.authed)
      void Promise.allSettled([ApplicationFrame.preload(), loadRecordings()]);
  });
}

/** Restores the stored session. The desktop shell is connected first, so that it receives the state of the session. */
export async function startSession(): Promise<void> {
  deleteRecordsOfSignedOutUsers();
  loadAfterSignIn();
  if (isDesktopHost() && isMainWindow) {
    await startDesktopSessionBridge().catch((failure: unknown) => {
      console.error('[start] connecting to the desktop shell failed', failure);
    });
  }
  // WeChat opens this page after a sign-in, and the window may close at once. A token that is refreshed here would be
  // lost.
  if (toAppPath(location.pathname) === appRoutes.authCallback) return;
  const signingIn = useAuthStore.getState().bootstrap();
  markUserBlocking(signingIn);
  await signingIn;
  await deleteDataOfDeletedAccounts();
}
