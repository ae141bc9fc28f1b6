import { untilIdle } from '#base/whenIdle.ts';
import { getLifecycleAdapter } from '#hosts/desktop/lifecycle.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { getSignedInUserId, useAuthStore } from '#features/account/session/authStore.ts';
import { forgetDeletedElsewhere } from '#features/upload/desktop/deletedElsewhere.ts';
import { useRecordingUploadJobStore } from '#features/upload/desktop/uploadJobStore.ts';

/** Tells the shell whether somebody is signed in, and takes up the recordings that wait for that user's return. */
export function linkDesktopAuthentication(): () => void {
  const lifecycle = getLifecycleAdapter();
  if (!lifecycle && !getLocalRecordingStore()) return () => undefined;
  let toldSignedIn: boolean | undefined;
  let hydratedUserId: string | undefined;

  const follow = () => {
    const { authed, bootstrapping } = useAuthStore.getState();
    // While an earlier session is taken up, closing the window must not end the application.
    const isSignedIn = authed || bootstrapping;
    if (isSignedIn !== toldSignedIn) lifecycle?.setAuthenticated(isSignedIn);
    // The tray is gone then, and nothing else would bring the window back.
    if (toldSignedIn && !isSignedIn && document.hidden) lifecycle?.showWindow();
    toldSignedIn = isSignedIn;

    const userId = getSignedInUserId();
    if (!authed) hydratedUserId = undefined;
    if (!userId || userId === hydratedUserId) return;
    hydratedUserId = userId;
    void useRecordingUploadJobStore.getState().hydrate(userId);
    untilIdle()
      .then(() => forgetDeletedElsewhere(userId))
      // The next start looks again.
      .catch(() => {});
  };
  follow();
  return useAuthStore.subscribe(follow);
}
