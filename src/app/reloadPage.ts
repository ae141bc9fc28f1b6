import { abortableDelay } from '#base/abortable.ts';
import { isSiteReachable } from '#base/isSiteReachable.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { Leave } from '#transport/appCallbacks.ts';
import { readStoredRefreshToken } from '#transport/session/tokens.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { pageAt } from '#routing/pages.ts';
import { openAppPath } from '#routing/navigation.ts';
import { appRoutes, toAppPath } from '#routing/paths.ts';
import { isShellBuild } from './platform.ts';

/** What anybody may open. The sign-in is among it, which a reload would break. */
function isPublicPage(path: string): boolean {
  const page = pageAt(toAppPath(path));
  return page !== undefined && page.frame !== 'app' && !page.signedIn;
}

/** The end of the session may have stopped a recording, of which the last seconds are still being written. */
async function areRecordingsKept(): Promise<boolean> {
  const { areRecordingsSafe } = await import('#features/recorderState/localCommits.ts');
  return areRecordingsSafe();
}

/** A device that never answers keeps nobody from the sign-in page. */
const longestWaitMs = 30_000;

/** Until a site that could not be reached is looked for again. */
const nextLookMs = 3000;

/** A page that is still there by then does not load anew. */
const reloadTimeMs = 10_000;

/**
 * Loads the page anew with nothing of the former account in memory: for whoever has signed in since, or as the sign-in
 * page. Who did not ask for it learns the reason there, and comes back afterwards.
 */
export function reloadPage({ reason, forget, returnTo, until }: Omit<Leave, 'userId'>): void {
  const { pathname, search, hash } = location;
  // Late calls of the last session end here again, and know no reason.
  if (useAuthStore.getState().leaving) return;
  if (isPublicPage(pathname) && !readStoredRefreshToken()) return;
  const ofUser = forget ? { isAskedFor: true } : { returnTo: pathname + search + hash };
  const usr = reason ? { loginNotice: reason, ...ofUser } : { returnTo };
  // The guards would show a sign-in page that goes while it is being filled in.
  useAuthStore.setState({ leaving: 'now' });
  setTimeout(async () => {
    await withSoftTimeout(Promise.resolve(until), longestWaitMs);
    const isKept = await areRecordingsKept().catch(() => true);
    if (useAuthStore.getState().authed) return;
    // A full disk has left the sound to the memory of this page, where it waits for its user.
    if (!isKept) {
      // The guards know no reason: they may lead on only once this page is shown.
      await openAppPath(appRoutes.login, { replace: true, state: usr, flushSync: true });
      return useAuthStore.setState({ leaving: undefined });
    }
    if (!readStoredRefreshToken()) history.replaceState({ usr }, '', appRoutes.login);
    // The browser would put a page of its own in the place of this one. The mobile shell carries the client.
    while (!isShellBuild && !(await isSiteReachable())) {
      if (!readStoredRefreshToken()) useAuthStore.setState({ leaving: 'onceOnline' });
      await abortableDelay(nextLookMs);
    }
    location.reload();
    // Whoever has unsaved words is asked by the browser first, and may stay.
    setTimeout(() => useAuthStore.setState({ leaving: undefined }), reloadTimeMs);
  });
}
