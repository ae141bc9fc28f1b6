import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { getSignedInUserId, useAuthStore } from '#features/account/session/authStore.ts';
import { useRecordingUploadJobStore } from '#features/upload/desktop/uploadJobStore.ts';
import { getLifecycleAdapter } from '#hosts/desktop/lifecycle.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';

/**
 * Reports to the desktop shell whether a user is signed in. After a sign-in, loads the user's recordings that were not
 * uploaded yet.
 */
export function linkDesktopAuthentication(): () => void {
  const lifecycle = getLifecycleAdapter();
  if (!lifecycle && !getLocalRecordingStore()) return () => undefined;
  let reportedSignedIn: boolean | undefined;
  let hydratedUserId: string | undefined;

  const reportSignedIn = () => {
    const { authed, bootstrapping } = useAuthStore.getState();
    // While a session is being restored, the user counts as signed in. Otherwise, closing the window would quit the
    // application.
    const isSignedIn = authed || bootstrapping;
    if (isSignedIn !== reportedSignedIn) lifecycle?.setAuthenticated(isSignedIn);
    // After a sign-out, the tray icon disappears, and the user couldn't open a hidden window any more.
    if (reportedSignedIn && !isSignedIn && document.hidden) lifecycle?.showWindow();
    reportedSignedIn = isSignedIn;

    const userId = getSignedInUserId();
    if (!authed) hydratedUserId = undefined;
    if (!userId || userId === hydratedUserId) return;
    hydratedUserId = userId;
    const { hydrate } = useRecordingUploadJobStore.getState();
    hydrate(userId).catch(() => {
      // The drive with the recordings may be disconnected, so try again when the user returns to the window.
      hydratedUserId = undefined;
    });
  };
  reportSignedIn();
  const listening = new AbortController();
  onFocusOrReconnect(reportSignedIn, listening.signal);
  const unsubscribe = useAuthStore.subscribe(reportSignedIn);
  return () => {
    listening.abort();
    unsubscribe();
  };
}
