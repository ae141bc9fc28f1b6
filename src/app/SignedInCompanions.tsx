import { useEffect } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { MicrophoneDialogHost } from '#features/microphone/choice/MicrophoneDialogHost.tsx';
import { watchLeftRecordings } from '#features/organizer/watchLeftRecordings.ts';
import { installUiExperienceReporter } from '#transport/telemetry/uiExperienceReporter.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';

const signedInUser = {
  id() {
    const { authed, bootstrapping, user } = useAuthStore.getState();
    return authed && !bootstrapping ? user?.id : undefined;
  },
  subscribe: useAuthStore.subscribe,
};

/** What stands behind every page of somebody who is signed in, and nobody else has to load. */
export function SignedInCompanions() {
  useEffect(() => installUiExperienceReporter(signedInUser), []);
  // Their name, their picture and their ways to sign in may change on another device.
  useRevalidation(useAuthStore.getState().loadMe);
  const userId = useAuthStore(({ user }) => user?.id);
  useEffect(() => (userId === undefined ? undefined : watchLeftRecordings(userId)), [userId]);
  return <MicrophoneDialogHost />;
}
