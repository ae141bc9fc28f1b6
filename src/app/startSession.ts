import { isDesktopHost } from '#shell/hosts/facts.ts';
import { useAuthStore } from '#transport/session/authStore.ts';
import { openAppPath } from './navigation.ts';
import { appRoutes, toAppPath } from './paths.ts';
import { isMainWindow } from './platform.ts';
import { appRouter } from './router.ts';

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

/** Takes up the stored session. The desktop shell must be listening by then, if it can. */
export async function startSession(): Promise<void> {
  if (isDesktopHost() && isMainWindow) {
    await startDesktopSessionBridge().catch((failure: unknown) => {
      console.error('[start] the desktop shell could not be linked', failure);
    });
  }
  // What comes back from WeChat may be for another window. This one then closes, and must not take a renewal with it.
  if (toAppPath(location.pathname) === appRoutes.authCallback) return;
  await useAuthStore.getState().bootstrap();
}
