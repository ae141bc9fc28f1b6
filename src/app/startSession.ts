import { isDesktopHost } from '#hosts/facts.ts';
import { markUserBlocking } from '#base/userBlocking.ts';
import { pollWhileOnline } from '#base/pollWhileOnline.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { retryServiceSignOuts } from '#features/account/session/pendingSignOuts.ts';
import { forgetDeletedAccounts } from '#features/account/session/forgetAccount.ts';
import { ApplicationFrame } from './ApplicationFrame.ts';
import { openAppPath } from '#routing/navigation.ts';
import { appRoutes, toAppPath } from '#routing/paths.ts';
import { isMainWindow } from './platform.ts';
import { appRouter } from './router.ts';

/** The service may be away while the network is there, and soon forgets to whom it owes an answer. */
const farewellIntervalMs = 60_000;

async function startDesktopSessionBridge(): Promise<void> {
  const { installDesktopSessionBridge } = await import('#shell/desktop/sessionBridge.ts');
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

/** Whoever has signed in sees the frame and their recordings next: both load while the user is still asked for. */
function loadAfterSignIn(): void {
  useAuthStore.subscribe(({ authed }, before) => {
    // What fails here fails again when the frame is shown, and is dealt with there.
    if (authed && !before.authed)
      void Promise.allSettled([ApplicationFrame.preload(), loadRecordings()]);
  });
}

/** Takes up the stored session. The desktop shell must be listening by then, if it can. */
export async function startSession(): Promise<void> {
  loadAfterSignIn();
  if (isDesktopHost() && isMainWindow) {
    await startDesktopSessionBridge().catch((failure: unknown) => {
      console.error('[start] the desktop shell could not be linked', failure);
    });
  }
  // What comes back from WeChat may be for another window. This one then closes, and must not take a renewal with it.
  if (toAppPath(location.pathname) === appRoutes.authCallback) return;
  pollWhileOnline(retryServiceSignOuts, farewellIntervalMs);
  const signingIn = useAuthStore.getState().bootstrap();
  markUserBlocking(signingIn);
  await signingIn;
  await forgetDeletedAccounts();
}
