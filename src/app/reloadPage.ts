import { abortableDelay } from '#base/abortable.ts';
import { isSiteReachable } from '#base/isSiteReachable.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { openAppPath } from '#routing/navigation.ts';
import { pageAt } from '#routing/pages.ts';
import { appRoutes, toAppPath } from '#routing/paths.ts';
import type { Leave } from '#transport/appCallbacks.ts';
import { readStoredRefreshToken } from '#transport/session/tokens.ts';
import { muteToasts } from '#ui/toast/toasts.ts';
import { isShellBuild } from './platform.ts';

/**
 * Whether a page can be opened without an account. The sign-in page is public, too: a reload would interrupt the
 * sign-in.
 */
function isPublicPage(path: string): boolean {
  const page = pageAt(toAppPath(path));
  return page !== undefined && page.frame !== 'app' && !page.signedIn;
}

/**
 * Whether everything recorded is stored on this device. The end of the session may have stopped a recording whose last
 * seconds are still being written.
 */
async function areRecordingsStored(): Promise<boolean> {
  const { areRecordingsSafe } = await import('#features/recorderState/localCommits.ts');
  return areRecordingsSafe();
}

/** How long the reload waits for `until`, which may never settle. */
const longestWaitMs = 30_000;

/** The interval of checks whether the site is reachable. */
const siteCheckMs = 3000;

/** If the page still exists after this time, the user has cancelled the reload. */
const reloadTimeMs = 10_000;

// After a sign-out, late responses must not show messages until the page has reloaded.
useAuthStore.subscribe(({ leaving }) => muteToasts(leaving !== undefined));

/** Reloads the page after the end of a session, so that no data of the former account stays in memory. */
export function reloadPage({ reason, forget, returnTo, until }: Omit<Leave, 'userId'>): void {
  const { pathname, search, hash } = location;
  // Ignore repeated calls, because late requests of the old session call this function again without a reason.
  if (useAuthStore.getState().leaving) return;
  if (isPublicPage(pathname) && !readStoredRefreshToken()) return;
  const context = forget ? { isAskedFor: true } : { returnTo: pathname + search + hash };
  const loginState = reason ? { loginNotice: reason, ...context } : { returnTo };
  // Keep the guards from opening the sign-in page now, because the reload would interrupt the user there.
  useAuthStore.setState({ leaving: 'now' });
  setTimeout(async () => {
    await withSoftTimeout(Promise.resolve(until), longestWaitMs);
    const areStored = await areRecordingsStored().catch(() => true);
    // A new session has begun during the wait.
    if (useAuthStore.getState().authed) return;
    // The disk is full, so only this page's memory holds the recording. Open the sign-in page without a reload.
    if (!areStored) {
      // Clear `leaving` only after the sign-in page is rendered. Otherwise the guards would open the sign-in page
      // without the reason.
      await openAppPath(appRoutes.login, { replace: true, state: loginState, flushSync: true });
      return useAuthStore.setState({ leaving: undefined });
    }
    // If a refresh token is left, such as the administrator's after an impersonation, the page reloads at its own address.
    // Otherwise it reloads as the sign-in page, to which React Router passes the state under `usr`.
    if (!readStoredRefreshToken()) history.replaceState({ usr: loginState }, '', appRoutes.login);
    // If the site is unreachable, a reload would end on the browser's own error page. The mobile shell contains the
    // client, so it needn't wait.
    while (!isShellBuild && !(await isSiteReachable())) {
      if (!readStoredRefreshToken()) useAuthStore.setState({ leaving: 'onceOnline' });
      await abortableDelay(siteCheckMs);
    }
    location.reload();
    // If there is unsaved text, the browser asks the user before it reloads, and the user may stay.
    setTimeout(() => useAuthStore.setState({ leaving: undefined }), reloadTimeMs);
  });
}
