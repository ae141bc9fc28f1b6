import { useEffect } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { MicrophoneDialog } from '#features/microphone/choice/MicrophoneDialog.tsx';
import { watchLeftRecordings } from '#features/organizer/watchLeftRecordings.ts';
import { RecordingPermissionPrompt } from '#features/recording/recovery/RecordingPermissionPrompt.tsx';
import { installUiExperienceReporter } from '#transport/telemetry/uiExperienceReporter.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';

const signedInUser = {
  id() {
    const { authed, bootstrapping, user } = useAuthStore.getState();
    return authed && !bootstrapping ? user?.id : undefined;
  },
  subscribe: useAuthStore.subscribe,
};

/** Mounts what every page needs while a user is signed in. Visitors don't load this module. */
export function SignedInCompanions() {
  useEffect(() => installUiExperienceReporter(signedInUser), []);
  // The user's name, picture and sign-in methods may change on another device.
  useRevalidation(useAuthStore.getState().loadMe);
  const userId = useAuthStore(({ user }) => user?.id);
  useEffect(() => (userId === undefined ? undefined : watchLeftRecordings(userId)), [userId]);
  return (
    <>
      {/* These dialogs are mounted here, because some pages that use the microphone have no frame. */}
      <MicrophoneDialog />
      <RecordingPermissionPrompt />
    </>
  );
}
